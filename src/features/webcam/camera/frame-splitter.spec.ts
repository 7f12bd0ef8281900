/*
 * Feeds made-up multipart streams to a FrameSplitter and compares the pictures that come out.
 * Strings stand in for bytes, one letter per byte, so streams can be joined with plus signs and
 * results compared as text.
 */
import { expect, it } from 'vitest';
import { FrameSplitter } from './frame-splitter';

const bytes = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0));
const text = (picture: Uint8Array) => String.fromCharCode(...picture);
const [START, END] = ['\xff\xd8', '\xff\xd9'];
/** With a thumbnail in it. */
const picture = (name: string) => `${START}${name}${START}small${END}${END}`;
/**
 * Announces the true length unless told otherwise. An empty string leaves the header without a
 * number.
 */
const part = (content: string, length: number | string = content.length) =>
  `\r\n--cut\r\nContent-Length: ${length}\r\n\r\n${content}`;

function split(stream: string, size: number): string[] {
  const splitter = new FrameSplitter();
  // The class [^] also matches line breaks, which a dot would leave out of the pieces.
  const pieces = stream.match(new RegExp(`[^]{1,${size}}`, 'g')) ?? [];
  return pieces.flatMap((piece) => splitter.push(bytes(piece)).map(text));
}

it.each([1, 7, 1000])('hands out each picture with its last byte, in pieces of %i bytes', (size) => {
  expect(split(part(picture('one')) + part(picture('two')), size)).toEqual([picture('one'), picture('two')]);
});

it('goes on behind pictures with a wrong length or none', () => {
  const unknown = part(picture('none'), '');
  // Six bytes are the two of START and the four of "shor". The rest, from "t" on, is passed over:
  // the START inside it has no length before it.
  const short = part(picture('short'), 6);
  expect(split(unknown + short + part(picture('last')), 50)).toEqual([`${START}shor`, picture('last')]);
});

it('keeps little of a stream without pictures, and takes no length on trust', () => {
  const splitter = new FrameSplitter();
  for (let i = 0; i < 100; i++) splitter.push(new Uint8Array(10_000));
  expect(splitter['header'].length).toBeLessThan(5000);
  const started = performance.now();
  splitter.push(Uint8Array.from({ length: 2 ** 20 }, (_, at) => (at % 2 ? 0xd8 : 0xff)));
  // It took a minute.
  expect(performance.now() - started).toBeLessThan(5000);
  expect(() => splitter.push(bytes(part(START, 4_000_000_000)))).toThrow(RangeError);
});
