import { Observable, Subject } from 'rxjs';
import type { LinkKind, SimulatedDevice } from './device-types';

type Address = { kind: 'tcp' } | { kind: 'websocket'; url: string };

/** An open link, in the shape that the app expects. */
interface MemoryLink {
  received: Observable<Uint8Array>;
  send(data: Uint8Array | string): void;
}

/** Links to a simulated device that need no server, so that a test can run on fake time. */
export class MemoryLinks {
  private readonly open = new Set<() => void>();

  constructor(private readonly device: SimulatedDevice) {
    device.cuts.add(() => this.cut());
  }

  get count(): number {
    return this.open.size;
  }

  readonly openLink = (address: Address): Observable<MemoryLink> =>
    new Observable((opened) => {
      const received = new Subject<Uint8Array>();
      const receive = this.device.link(kindOf(address), (bytes) => received.next(bytes));
      const cut = () => {
        received.error(new Error('cut'));
        opened.error(new Error('cut'));
      };
      // Bytes are on their way for a moment: a cut loses them.
      const send = (data: Uint8Array | string) =>
        setTimeout(() => this.open.has(cut) && receive(new Uint8Array(data as Uint8Array)), 1);
      const isRefused = () => this.device.faults.refuseConnections || this.device.isAway(kindOf(address));
      const opening = setTimeout(() => (isRefused() ? cut() : opened.next({ received, send })), 5);
      this.open.add(cut);
      return () => {
        clearTimeout(opening);
        this.open.delete(cut);
      };
    });

  /** Breaks every open link. */
  cut(): void {
    for (const cut of [...this.open]) cut();
  }
}

function kindOf(address: Address): LinkKind {
  if (address.kind === 'tcp') return 'tcp';
  return address.url.endsWith('/ws') ? 'websocket' : 'relay';
}
