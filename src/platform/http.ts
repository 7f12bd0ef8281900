import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { bridge } from './development-server';
import { onThisPlatform } from './on-this-platform';
import { platformCall } from './platform-error';

export interface HttpRequest {
  url: string;
  method?: string;
  headers?: Record<string, string>;
  body?: string | URLSearchParams | FormData | Uint8Array<ArrayBuffer>;
  /** The longest wait for the whole reply, in milliseconds. */
  limit?: number;
  /** Hears how far a long reply has come, from 0 to 1, where that is known. */
  told?: (part: number) => void;
  /** Sends it also to a server whose replies a browser may not read: that a reply has come is all that is told then. */
  unread?: boolean;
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

  /** Whether a reply can be read while it is still coming. An iPhone hands it over when it is complete. */
  readonly canStream = Capacitor.getPlatform() !== 'ios';

  /** The reply, whatever its status, once it is complete. Fails when there is none. */
  send({ limit = 30000, told, ...request }: HttpRequest): Promise<Response> {
    const stop = new AbortController();
    const { method = 'GET', url } = request;
    // Without its query and credentials, which may be secret.
    const name = `${method} ${url.replace(/[^/]*@|\?.*/g, '')}`;
    return platformCall(
      name,
      async () => {
        const reply = await this.open(request, stop.signal);
        const { status, statusText } = reply;
        const content = NO_BODY.includes(status) ? null : await (told ? followed(reply, told) : reply).arrayBuffer();
        return new Response(content, { status, statusText, headers: reply.headers });
      },
      limit,
    ).finally(() => stop.abort());
  }

  /** The reply as soon as it begins. Its body comes until the signal ends it. */
  async open({ url, method = 'GET', headers, body, unread }: HttpRequest, signal: AbortSignal): Promise<Response> {
    // With an empty host the browser would take the first part of the path for it.
    if (!/^https?:\/\/[^/]/.test(url)) throw new Error('no host');
    // A refused login would open the browser's own window for one.
    const request: RequestInit = { method, headers, body, signal, credentials: 'omit' };
    if (this.bridged) return overBridge(url, request);
    return fetch(url, unread ? { ...request, mode: 'no-cors' } : request);
  }

  /** Where a picture or video element finds what is at an address. */
  sourceOf(url: string): string {
    return this.bridged && url.startsWith('http') ? `${bridge('http')}?url=${encodeURIComponent(url)}` : url;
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
  // They all have one address: the browser's cache would let each wait for the one before.
  const way: RequestInit = { credentials: 'same-origin', cache: 'no-store' };
  const reply = await fetch(bridge('http'), { ...request, ...way, headers });
  if (reply.headers.has('x-bridge-failed')) throw new Error(await reply.text());
  const status = Number(reply.headers.get('x-bridge-status'));
  return status ? new Response(reply.body, { status, headers: reply.headers }) : reply;
}
