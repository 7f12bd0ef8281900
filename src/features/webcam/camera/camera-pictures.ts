import { inject, Injectable } from '@angular/core';
import {
  catchError,
  defer,
  EMPTY,
  finalize,
  ignoreElements,
  merge,
  mergeMap,
  Observable,
  Subject,
  switchMap,
  throttle,
  throwError,
  timeout,
  timer,
} from 'rxjs';
import { type Webcam, WebcamMediaType as Type } from '@core/model/webcam';
import { Http } from '@platform/http';
import { withTime } from '../webcam-model';
import { CameraError, CameraRequests, hasLogin, loginApart, PATIENCE } from './camera-requests';
import { FrameSplitter, LARGEST_PICTURE } from './frame-splitter';

export type CameraElement = HTMLImageElement | HTMLVideoElement;

/** Five pictures a second are enough. */
const SHORTEST_PAUSE = 200;
const LARGEST_VIDEO = 2 ** 26;
const UNKNOWN_FORMAT = 'APP.MODAL_IMG_VIDEO.VIDEO_NOT_SUPPORTED';

/**
 * Shows cameras: gives elements, each once there is something to see in it. The newest is the one to show. One that loads by
 * itself ends with the listener, since the browser would go on with it unseen.
 */
@Injectable({ providedIn: 'root' })
export class CameraPictures {
  private readonly http = inject(Http);
  private readonly requests = inject(CameraRequests);

  /** Of other types the app only keeps the address. */
  knows({ Type: type = Type.MJPEG, URL: url }: Webcam): boolean {
    return !!url && type in LOADERS;
  }

  of(shown: Webcam): Observable<CameraElement> {
    const [camera, address] = loginApart(shown, shown.URL ?? '');
    const url = camera.Type === Type.Image && camera.RefreshCycle ? withTime(address) : address;
    const load = LOADERS[camera.Type ?? Type.MJPEG];
    if (!load) return EMPTY;
    const plain = defer(() => load(this.http.sourceOf(url)));
    if (!hasLogin(camera)) return plain;
    const fetched = camera.Type === Type.MJPEG ? this.stream(camera, url) : this.whole(camera, url, load);
    // The browser may still show it.
    return fetched.pipe(catchError((error) => (isForBrowser(error) ? plain : throwError(() => error))));
  }

  private whole(camera: Webcam, url: string, load: Loader): Observable<CameraElement> {
    const largest = camera.Type === Type.Video ? LARGEST_VIDEO : LARGEST_PICTURE;
    return abortable<Blob>(async (signal, next) => next(await this.requests.load(camera, url, largest, signal))).pipe(
      switchMap((blob) => fromMemory(blob, load)),
    );
  }

  /** While a picture is being shown the newest one waits, and those before it are left out. */
  private stream(camera: Webcam, url: string): Observable<CameraElement> {
    // A stream is never complete.
    if (!this.http.canStream) return throwError(() => new CameraError('WEBCAM.PICTURE.NO_STREAM'));
    const pictures = abortable<Blob>(async (signal, next) => {
      const splitter = new FrameSplitter();
      await this.requests.read(camera, url, signal, (piece) => {
        for (const picture of splitter.push(piece)) next(new Blob([picture], { type: 'image/jpeg' }));
      });
    });
    return defer(() => {
      const ready = new Subject<void>();
      return pictures.pipe(
        throttle(() => ready, { leading: true, trailing: true }),
        mergeMap((picture) => {
          const shown = fromMemory(picture, still).pipe(catchError(() => EMPTY));
          return merge(shown, timer(SHORTEST_PAUSE).pipe(ignoreElements())).pipe(finalize(() => ready.next()));
        }),
      );
    });
  }
}

type Loader = (source: string) => Observable<CameraElement>;

const still: Loader = (source) =>
  new Observable<HTMLImageElement>((subscriber) => {
    const image = new Image();
    image.src = source;
    const shown = () => {
      subscriber.next(image);
      subscriber.complete();
    };
    image.decode().then(shown, (error) => subscriber.error(error));
    return () => image.complete || release(image);
  }).pipe(timeout(PATIENCE));

const endless: Loader = (source) =>
  new Observable<HTMLImageElement>((subscriber) => {
    const image = new Image();
    image.onload = () => subscriber.next(image);
    image.onerror = (error) => subscriber.error(error);
    image.src = source;
    return () => release(image);
  }).pipe(timeout({ first: PATIENCE }));

const video: Loader = (source) =>
  new Observable((subscriber) => {
    const video = document.createElement('video');
    video.playsInline = true;
    video.onloadedmetadata = () => subscriber.next(video);
    // Of another server nobody tells whether it is silent, or the format unknown.
    const isHere = source.startsWith('blob:');
    video.onerror = () => subscriber.error(isHere ? new CameraError(UNKNOWN_FORMAT) : video.error);
    video.src = source;
    return () => release(video);
  });

const LOADERS: Partial<Record<Type, Loader>> = { [Type.Image]: still, [Type.MJPEG]: endless, [Type.Video]: video };

/** Otherwise the browser keeps the connection, and a few of them block all others to the same server. */
function release(element: CameraElement): void {
  element.onerror = null;
  element.src = '';
  element.remove();
}

/** A picture that has been decoded stays when its address is released. */
const fromMemory = (blob: Blob, load: Loader): Observable<CameraElement> =>
  defer(() => {
    const address = URL.createObjectURL(blob);
    return load(address).pipe(finalize(() => URL.revokeObjectURL(address)));
  });

/** The app may not read it, or it is too large. */
export const isForBrowser = (error: unknown): boolean => error instanceof TypeError || error instanceof RangeError;

/** Runs a task whose requests end with the listener. */
const abortable = <T>(task: (signal: AbortSignal, next: (value: T) => void) => Promise<void>): Observable<T> =>
  new Observable((subscriber) => {
    const stop = new AbortController();
    task(stop.signal, (value) => subscriber.next(value)).then(
      () => subscriber.complete(),
      (error) => subscriber.error(error),
    );
    return () => stop.abort();
  });
