import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { Http } from './http';

afterEach(() => void vi.useRealTimers().unstubAllGlobals());

/** Stands for the development server. */
const answer = (reply: (url: URL, options: RequestInit) => Promise<Response>) => {
  const asked = vi.fn(reply);
  vi.stubGlobal('fetch', asked);
  return asked;
};
const url = 'http://192.168.4.1/api_wifi/v1/status';
const send = () => TestBed.inject(Http).send({ url, headers: { accept: '*/*' }, limit: 7500 });

it('gives the reply whatever its status', async () => {
  const asked = answer(async () => new Response('who?', { status: 401 }));
  const reply = await send();
  expect([reply.status, await reply.text()]).toEqual([401, 'who?']);
  const headers = { accept: '*/*', 'x-bridge-url': url };
  expect(asked.mock.calls[0]![1]).toMatchObject({ method: 'GET', headers });
  answer(async () => new Response(null, { status: 204 }));
  expect((await send()).status).toBe(204);
});

it('tells how far a long reply has come, also a compressed one', async () => {
  const chunks = new ReadableStream({
    start(body) {
      for (const chunk of ['ab', 'cd', 'ef']) body.enqueue(new TextEncoder().encode(chunk));
      body.close();
    },
  });
  answer(async () => new Response(chunks, { headers: { 'content-length': '4' } }));
  const parts: number[] = [];
  const reply = await TestBed.inject(Http).send({ url, told: (part) => parts.push(part) });
  expect([await reply.text(), parts]).toEqual(['abcdef', [0.5, 1, 1]]);
});

it('fails without a reply, in time, and without telling secrets', async () => {
  answer(async () => new Response('nobody there', { headers: { 'x-bridge-failed': 'true' } }));
  await expect(send()).rejects.toMatchObject({ kind: 'failed', message: `GET ${url}: nobody there` });

  const http = TestBed.inject(Http);
  await expect(http.send({ url: 'http:///api_wifi/v1/status' })).rejects.toThrow('no host');
  await expect(http.send({ url: 'http://me:secret@10.0.0.1/a?key=secret' })).rejects.not.toThrow('secret');

  vi.useFakeTimers();
  // The headers come, the rest of the reply does not.
  answer(async () => new Response(new ReadableStream()));
  const hanging = expect(send()).rejects.toMatchObject({ kind: 'timeout' });
  await vi.advanceTimersByTimeAsync(7500);
  await hanging;
});
