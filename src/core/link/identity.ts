import { Subject } from 'rxjs';
import { readRequest, type Request } from './request';

/**
 * Notices when it is no longer the same device that answers. While the link was cut, another one may have got its address, or it
 * has other firmware now, and with it other codes.
 */
export class Identity {
  /** Nothing the app knows holds any more. */
  readonly lost$ = new Subject<void>();
  private readonly told = new Map<number, number>();

  /** Takes what tells this device from others, as it has answered itself. */
  know(code: number, value?: number): void {
    if (code >= 0 && value) this.told.set(code, value);
  }

  /** The app itself changes it. */
  forget(code: number): void {
    this.told.delete(code);
  }

  /** What has to be asked before anything else once the link is back. */
  questions(): Request[] {
    return Array.from(this.told, ([code, known]) =>
      readRequest({ code }, (end) => {
        // A device that is just starting may not know it yet.
        if (typeof end === 'object' && end.dataUnsigned && end.dataUnsigned !== known) this.lost$.next();
      }),
    );
  }
}
