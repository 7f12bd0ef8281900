import { Injectable } from '@angular/core';
import { bridge } from './development-server';
import { onThisPlatform } from './on-this-platform';
import { platformCall, PlatformError } from './platform-error';

export interface HttpRequest {
  url: string;
  method?: string;
  headers?: Record<string, string>;
  body?: string | URLSearchParams | FormData | Uint8Array<ArrayBuffer>;
  /** The longest wait for the whole reply, in milliseconds. */
  limit?: number;
  /** Hears how far a long reply has come, from 0 to 1, where that is known. */
  told?: (part: number) => void;
}

const NO_BODY = [204, 205, 304];

/**
 * Asks devices, their Wi-Fi modules and servers. In an installed app `fetch` is the phone's own client, which needs no
 * permission of the other side (CapacitorHttp in capacitor.config.json).
 */
@Injectable({ providedIn: 'root' })
export class Http {
  private readonly bridged = onThisPlatform(
    () => false,
    () => DEVELOPMENT,
  );

  /** The reply, whatever its status, once it is complete. Fails when there is none. */
  send({ url, method = 'GET', headers, body, limit = 30000, told }: HttpRequest): Promise<Response> {
    const stop = new AbortController();
    // Without its query and credentials, which may be secret.
    const name = `${method} ${url.replace(/[^/]*@|\?.*/g, '')}`;
    return platformCall(
      name,
      async () => {
        // With an empty host the browser would take the first part of the path for it.
        if (!/^https?:\/\/[^/]/.test(url)) throw new PlatformError('failed', `${name}: no host`);
        // A refused login would open the browser's own window for one.
        const request: RequestInit = { method, headers, body, signal: stop.signal, credentials: 'omit' };
        const reply = await (this.bridged ? overBridge(url, request) : fetch(url, request));
        const { status, statusText } = reply;
        const content = NO_BODY.includes(status) ? null : await (told ? followed(reply, told) : reply).arrayBuffer();
        return new Response(content, { status, statusText, headers: reply.headers });
      },
      limit,
    ).finally(() => stop.abort());
  }
}

/** A compressed reply is longer than it is announced. */
function followed(reply: Response, told: (part: number) => void): Response {
  if (!reply.body) return reply;
  const length = Number(reply.headers.get('content-length'));
  let received = 0;
  const count = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, next) {
      received += chunk.length;
      if (length) told(Math.min(1, received / length));
      next.enqueue(chunk);
    },
  });
  return new Response(reply.body.pipeThrough(count));
}

/** A browser may not read the replies of other servers: the development server passes them on, as far as the phone reaches. */
async function overBridge(url: string, request: RequestInit): Promise<Response> {
  const headers = { ...(request.headers as Record<string, string>), 'x-bridge-url': url };
  const reply = await fetch(bridge('http'), { ...request, headers, credentials: 'same-origin' });
  if (reply.headers.has('x-bridge-failed')) throw new Error(await reply.text());
  return reply;
}
