import { TestBed } from '@angular/core/testing';
import type { Link } from '@core/link/open-link';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, it, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { OPEN_LINK } from './open-link';

afterEach(() => void vi.unstubAllGlobals());

const soon = (check: () => void) => vi.waitFor(check, { interval: 5 });

it('carries bytes and texts over a WebSocket, and fails when it is closed or cannot be opened', async () => {
  vi.stubGlobal('WebSocket', WebSocket); // Node's own does not go with jsdom's events.
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket) =>
    socket.on('message', (data, binary) => (String(data) === 'close' ? socket.close() : socket.send(data, { binary }))),
  );
  await new Promise((resolve) => server.once('listening', resolve));
  const open = TestBed.inject(OPEN_LINK);
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}/ws`;
  const events: string[] = [];
  let link: Link | undefined;
  open({ kind: 'websocket', url }).subscribe({
    next: (opened) => {
      link = opened;
      opened.received.subscribe({ next: (data) => events.push(data.join()), error: () => events.push('broken') });
    },
    error: () => events.push('failed'),
  });
  await soon(() => expect(link).toBeDefined());
  link!.send(new Uint8Array([1, 4]));
  link!.send('A');
  link!.send('close');
  await soon(() => expect(events).toEqual(['1,4', '65', 'broken', 'failed']));
  link!.send('lost');

  await new Promise((resolve) => server.close(resolve));
  open({ kind: 'websocket', url }).subscribe({ error: ({ kind }) => events.push(kind) });
  await soon(() => expect(events.at(-1)).toBe('failed'));
});
