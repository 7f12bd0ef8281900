import { inject, Injectable } from '@angular/core';
import { firstValueFrom, from, timeout } from 'rxjs';
import { type Webcam, WebcamAuthenticationMethod } from '@core/model/webcam';
import { Http, type HttpRequest } from '@platform/http';
import { withTime } from '../webcam-model';
import { type CameraLogin, loginFor } from './camera-login';
import { LARGEST_PICTURE } from './frame-splitter';

/** A camera that says nothing for so long (milliseconds) is given up. */
export const PATIENCE = 10_000;

/** What no further attempt changes, with the key of the text that tells people. */
export class CameraError extends Error {
  constructor(readonly text: string) {
    super(text);
  }
}

/** Also where the camera wants a login that the app doesn't know. */
const REFUSED = 'WEBCAM.PICTURE.REFUSED';

/** The app logs in for the user. Both stored methods mean the same: the camera decides which one it is. */
export const hasLogin = ({ AuthenticationMethod: method }: Webcam): boolean =>
  method === WebcamAuthenticationMethod.HTTPBasic || method === WebcamAuthenticationMethod.HTTPDigest;

/** Browsers refuse an address with a login in it, as many manuals give them: it then counts as if people had typed it apart. */
export function loginApart(camera: Webcam, url: string): [camera: Webcam, url: string] {
  const [, scheme, login, rest] = /^(https?:\/\/)([^/?#]*)@(.*)$/i.exec(url) ?? [];
  if (login === undefined) return [camera, url];
  const [User = '', ...password] = login.split(':').map(unescaped);
  const AuthenticationMethod = WebcamAuthenticationMethod.HTTPBasic;
  return [{ ...camera, AuthenticationMethod, User, Password: password.join(':') }, `${scheme}${rest}`];
}

function unescaped(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Asks cameras, with the login that each wants. */
@Injectable({ providedIn: 'root' })
export class CameraRequests {
  private readonly http = inject(Http);
  /** What has been accepted: the next request begins with it. */
  private readonly logins = new Map<string, CameraLogin>();

  /** Sends a command, once. Fails when the camera doesn't take it. */
  run(owner: Webcam, command: string): Promise<void> {
    const [camera, url] = loginApart(owner, command);
    return ending(async (signal) => {
      const reply = await answered(this.open(camera, { url, unread: !hasLogin(camera) }, signal));
      // Of some replies a browser only tells that they have come.
      if (!reply.ok && reply.type !== 'opaque') throw new Error(`status ${reply.status}`);
    });
  }

  /** Fetches a picture once, since that is what makes the camera take it. */
  takeSnapshot(camera: Webcam, command: string): Promise<Blob> {
    return ending((signal) => this.load(...loginApart(camera, withTime(command)), LARGEST_PICTURE, signal));
  }

  /** All that is at an address, unless that is more than so many bytes. */
  async load(camera: Webcam, url: string, largest: number, signal: AbortSignal): Promise<Blob> {
    const pieces: Uint8Array<ArrayBuffer>[] = [];
    let size = 0;
    const type = await this.read(camera, url, signal, (piece) => {
      size += piece.length;
      if (size > largest) throw new RangeError(`more than ${largest} bytes`);
      pieces.push(piece);
    });
    return new Blob(pieces, { type });
  }

  /** Hands over what comes, piece by piece, and tells at the end what it was. */
  async read(
    camera: Webcam,
    url: string,
    signal: AbortSignal,
    take: (piece: Uint8Array<ArrayBuffer>) => void,
  ): Promise<string> {
    // Where a reply is handed over as a whole, it takes its time.
    const reply = await answered(this.open(camera, { url }, signal), this.http.canStream ? PATIENCE : 6 * PATIENCE);
    if (!reply.ok || !reply.body) throw new Error(`status ${reply.status}`);
    const reader = reply.body.getReader();
    for (;;) {
      const { done, value } = await answered(reader.read());
      if (done) return reply.headers.get('content-type') ?? '';
      take(value);
    }
  }

  private async open(camera: Webcam, request: HttpRequest, signal: AbortSignal): Promise<Response> {
    if (!hasLogin(camera)) return this.http.open(request, signal);
    const send = (login?: CameraLogin) =>
      this.http.open({ ...request, headers: login && { authorization: login.headerFor(request.url) } }, signal);
    const server = [camera.ID, URL.parse(request.url)?.host, camera.User, camera.Password].join('\n');

    const known = this.logins.get(server);
    const reply = await send(known);
    if (reply.status !== 401) return reply;
    void reply.body?.cancel();
    this.logins.delete(server);
    const login = loginFor(reply.headers.get('www-authenticate') ?? '', camera);
    // What was refused in secret isn't told aloud.
    if (!login || (known && login.isReadable)) throw new CameraError(REFUSED);
    const second = await send(login);
    if (second.status === 401) {
      void second.body?.cancel();
      throw new CameraError(REFUSED);
    }
    this.logins.set(server, login);
    return second;
  }
}

/** Nothing of its requests goes on behind the task. */
function ending<T>(task: (signal: AbortSignal) => Promise<T>): Promise<T> {
  const stop = new AbortController();
  return task(stop.signal).finally(() => stop.abort());
}

const answered = <T>(answer: Promise<T>, limit = PATIENCE): Promise<T> =>
  firstValueFrom(from(answer).pipe(timeout(limit)));
