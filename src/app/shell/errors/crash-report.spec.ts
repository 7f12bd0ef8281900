import { expect, it } from 'vitest';
import { reportedError } from './crash-report';

const cycle: Record<string, unknown> = {};
cycle['self'] = cycle;

it.each<[string, unknown, string, object]>([
  ['an error', new TypeError('no answer'), 'TypeError: no answer', { Name: 'TypeError', Message: 'no answer' }],
  ['a text', 'no answer', 'no answer', {}],
  ['a request', { url: 'a', login: { passphrase: 'geheim' } }, '{"url":"a","login":{}}', {}],
  ['an address', new Error('http://me:geheim@cam/video'), 'Error: http://cam/video', { Message: 'http://cam/video' }],
  ['a record that holds itself', cycle, '[object Object]', {}],
  ['nothing', undefined, 'undefined', {}],
])('reports what was thrown without its secrets: %s', (_, thrown, AsString, more) => {
  const report = reportedError(thrown);
  expect(report).toMatchObject({ AsString, ...more });
  expect(JSON.stringify(report)).not.toContain('geheim');
});
