import { CONSTANTS } from '@core/model/constants';
import type { ManagedDevice } from '@core/model/managed-device';
import {
  BehaviorSubject,
  defer,
  filter,
  map,
  type Observable,
  retry,
  Subject,
  type Subscription,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { type CloudAddress, localCloudBus, relayBus } from './cloud-bus';
import {
  isDeviceBus,
  isMyQuarvConnectionType,
  QUARVDEVICE_CONNECTIONTYPE_TCP_10001,
  QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS,
} from './connection-types';
import { deviceBus } from './device-bus';
import type { LinkAddress, OpenLink } from './open-link';
import { PhysicalLink } from './physical-link';
import type { Request } from './request';
import { Scheduler, SCHEDULER_TIMEOUT, type SchedulerLink } from './scheduler';
import type { WireFormat } from './wire-format';

const WEBSOCKET_ADDRESS = 146;
const TCP_ADDRESS = 112;

/** What the link needs to know of its device. */
export interface LinkedDevice
  extends CloudAddress, Pick<SchedulerLink, 'isSlow' | 'selectionCode' | 'questions' | 'ended'> {
  /** Never told the value: it may be a password. */
  notSent(request: { code: number; isWrite: boolean }): void;
}

/** The link to a device, and the protocol spoken over it. */
export class QuarvDeviceSocket {
  /** 1 while the device's answers arrive, 0 once the device has been silent for too long. */
  readonly deviceStatus$ = new BehaviorSubject(0);
  /** With each answer, for how many milliseconds the device had kept silent; also those in which the phone has slept. */
  readonly silence$ = new Subject<number>();
  /** 1 while any bytes arrive, 0 when the link is down. */
  readonly connectionStatus$: Observable<number>;
  /** The app's own address on the device bus. */
  readonly appAddress: number;
  /** The bytes that arrive, for those who speak a protocol of their own. */
  readonly messagesPhysicalSocket: Observable<Uint8Array>;
  /** True while someone speaks another protocol over the link, and tells by themselves when the device is silent. */
  readonly isLent$ = new BehaviorSubject(false);
  /** Whether there is a link, over which the device may still be silent. */
  readonly isOpen$ = new BehaviorSubject(false);
  readonly scheduler = new Scheduler({
    capacity: () => this.wireFormat.capacity,
    isThroughCloud: () => isMyQuarvConnectionType(this.connectionType),
    send: (message) => this.sendRequests(message),
    isSlow: (code) => this.device.isSlow(code),
    selectionCode: () => this.device.selectionCode(),
    questions: () => this.device.questions(),
    ended: (request, end) => this.device.ended(request, end),
  });

  private readonly link: PhysicalLink;
  private connectionType: number;
  private wireFormat!: WireFormat;
  private reader?: Subscription;

  /** Opens the link at once. */
  constructor(
    private readonly device: LinkedDevice,
    { ConnectionType = QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS, Host, Port }: ManagedDevice,
    openLink: OpenLink,
  ) {
    this.connectionType = ConnectionType;
    this.appAddress = ConnectionType === QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS ? WEBSOCKET_ADDRESS : TCP_ADDRESS;
    this.link = new PhysicalLink(addressOf(ConnectionType, Host, Port), openLink, (isOpen) => {
      this.scheduler.linkChanged(isOpen);
      this.isOpen$.next(isOpen);
    });
    this.connectionStatus$ = this.link.status$;
    this.messagesPhysicalSocket = this.link.received;
    this.reconnectCommunicationProtocolBus();
  }

  /** How many codes one message carries. */
  get capacity(): number {
    return this.wireFormat.capacity;
  }

  getConnectionType(): number {
    return this.connectionType;
  }

  /** Opens the link anew, to the same address, and speaks the protocol of the connection type from then on. */
  reconnectCommunicationProtocolBus(connectionType = this.connectionType): void {
    this.scheduler.pause();
    this.reader?.unsubscribe();
    this.reader = this.speak(connectionType);
    this.scheduler.start();
  }

  /** Speaks another protocol before anything is sent: the link that is being opened will do. */
  beginWith(connectionType: number): void {
    const before = this.reader;
    this.reader = this.speak(connectionType);
    before?.unsubscribe();
  }

  /**
   * Leaves the bytes of the link to those who listen to them, until `reconnectCommunicationProtocolBus`. Requests wait for that as
   * long as those who ask.
   */
  stopBusAndScheduler(): void {
    this.scheduler.pause();
    this.reader?.unsubscribe();
  }

  /** Sends bytes as they are; lost while the link is down. */
  send(bytes: Uint8Array): void {
    this.link.send(bytes);
  }

  private speak(connectionType: number): Subscription {
    this.connectionType = connectionType;
    this.wireFormat = this.formatFor(connectionType);
    return this.listen();
  }

  private sendRequests(requests: readonly Request[]): void {
    for (const message of messagesOf(requests, this.wireFormat.capacity)) {
      try {
        this.send(this.wireFormat.encode(message));
      } catch {
        for (const { code, write } of message) this.device.notSent({ code, isWrite: !!write });
      }
    }
  }

  private formatFor(connectionType: number): WireFormat {
    if (isDeviceBus(connectionType)) return deviceBus(this.appAddress);
    return isMyQuarvConnectionType(connectionType) ? relayBus(this.device) : localCloudBus(this.device);
  }

  /** A link over which the device stays silent is closed and opened again. The relay's own messages say nothing of it. */
  private listen(): Subscription {
    return defer(() => this.link.received.pipe(map(this.wireFormat.decoder())))
      .pipe(
        filter((answers) => answers.length > 0),
        timeout({ each: CONSTANTS.CONNECTION_LOST_DELAY }),
        // Told each time: people may have closed what showed it.
        retry({ delay: () => timer(SCHEDULER_TIMEOUT).pipe(tap(() => this.deviceStatus$.next(0))) }),
      )
      .subscribe((answers) => {
        this.silence$.next(Date.now() - this.scheduler.heardAt);
        if (!this.deviceStatus$.value) this.deviceStatus$.next(1);
        for (const answer of answers) this.scheduler.received(answer);
      });
  }
}

/** In their order, and as many together as one message carries: numbers, all to be read or all to be written. */
function messagesOf(requests: readonly Request[], capacity: number): Request[][] {
  const messages: Request[][] = [];
  for (const request of requests) {
    const last = messages.at(-1);
    const isAlike = (other: Request) => other.kind === 'number' && !other.write === !request.write;
    if (last && last.length < capacity && request.kind === 'number' && last.every(isAlike)) last.push(request);
    else messages.push([request]);
  }
  return messages;
}

function addressOf(connectionType: number, hostAndPort = '', port = ''): LinkAddress {
  // A port typed after the host is that of the device's web pages.
  const host = hostAndPort.replace(/:\d+$/, '');
  if (connectionType === QUARVDEVICE_CONNECTIONTYPE_TCP_10001) return { kind: 'tcp', host, port: Number(port) };
  const isRelay = isMyQuarvConnectionType(connectionType);
  return { kind: 'websocket', url: isRelay ? CONSTANTS.MYQUARVRELAY_WEBSOCKET_URL_ONLINE : `ws://${host}:${port}/ws` };
}
