import { CONSTANTS } from '@core/model/constants';
import {
  BehaviorSubject,
  defer,
  EMPTY,
  finalize,
  merge,
  type Observable,
  retry,
  share,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import type { Link, LinkAddress, OpenLink } from './open-link';

/** Milliseconds from the end of a link to the first try to open it again. */
const REOPENING_DELAY = 1000;

/** The bytes to and from a device: the link is open as long as someone listens, and is opened again when it fails. */
export class PhysicalLink {
  /** 1 while bytes arrive, 0 when the link is down or a listener has left. */
  readonly status$ = new BehaviorSubject(0);

  /** What arrives, chunk by chunk. */
  readonly received: Observable<Uint8Array>;

  private link?: Link;

  constructor(
    address: LinkAddress,
    openLink: OpenLink,
    private readonly changed: (isOpen: boolean) => void,
  ) {
    this.received = defer(() => openLink(address)).pipe(
      // Listens before anyone hears that the link is open, or a quick answer would be missed.
      switchMap((link) =>
        merge(
          link.received,
          defer(() => this.use(link)),
        ),
      ),
      finalize(() => this.use(undefined)),
      // A cut link can often be opened again at once; a device that is gone is left alone for longer.
      retry({
        delay: (_, failures) => timer(failures > 1 ? CONSTANTS.CONNECT_TIMEOUT_DELAY : REOPENING_DELAY),
        resetOnSuccess: true,
      }),
      tap(() => this.report(1)),
      share(),
      finalize(() => this.report(0)),
    );
  }

  /** Lost while the link is down. */
  send(data: Uint8Array | string): void {
    this.link?.send(data);
  }

  private use(link: Link | undefined): Observable<never> {
    const isChanged = link !== this.link;
    this.link = link;
    if (!link) this.report(0);
    if (isChanged) this.changed(!!link);
    return EMPTY;
  }

  private report(status: number): void {
    if (this.status$.value !== status) this.status$.next(status);
  }
}
