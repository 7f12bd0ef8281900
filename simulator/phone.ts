import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { Message } from './cloud/push-service';
import type { SimulatedDevice } from './device-types';
import type { Reach } from './new-device';
import { HOME } from './home-networks';

/** Which port of this machine answers in place of an address ("host:port"). */
export type Addresses = Record<string, number>;

type Plugin = Record<string, (options: never) => unknown>;

/** What a test can say about a phone. */
interface Settings {
  /** The network that it is in. */
  network: string;
  isWifiOn: boolean;
  isLocationOn: boolean;
  location: 'granted' | 'denied';
  /** Whether its owner wants push messages. As long as that is open, the system asks, and gets `answer` after a while. */
  push: 'prompt' | 'granted' | 'denied';
  answer: 'granted' | 'denied';
  /** Milliseconds. */
  answerAfter: number;
  /** Calls of plug-ins that fail with this error, by their names; "silent": they never answer. */
  faults: Record<string, string>;
}

const ACCESS_POINT_HOST = '192.168.4.1';
/** How well it hears the new devices, in their order. */
const LEVELS = [-48, -71];

/** A phone with its plug-ins, and two new devices beside it. As a plain browser it counts as joined to every network. */
export class Phone {
  readonly settings: Settings = {
    network: HOME,
    isWifiOn: true,
    isLocationOn: true,
    location: 'granted',
    push: 'prompt',
    answer: 'granted',
    answerAfter: 100,
    faults: {},
  };
  readonly devices: SimulatedDevice[] = [];
  /** The calls of its plug-ins, in order. */
  readonly calls: string[] = [];
  /** The names of the channels of push messages, by their ids. */
  readonly channels: Record<string, string> = {};
  /** The push messages that it has shown. */
  readonly messages: Message[] = [];
  private address?: string;
  private readonly listeners = new Set<ServerResponse>();
  private untold: string[] = [];
  private readonly plugins: Record<string, Plugin>;

  constructor(
    readonly os: string,
    /** What everybody reaches who has internet. */
    private readonly outside: Addresses,
  ) {
    this.plugins = { CapacitorWifi: this.wifi(), PushNotifications: this.push() };
  }

  /** What it reaches from the network that it is in. */
  get addresses(): Addresses {
    const isPhone = this.os !== 'web';
    const { network, isWifiOn } = this.settings;
    const isHome = !isPhone || (isWifiOn && network === HOME);
    const reached: Addresses = {};
    // The first device wins where two have the same address.
    for (const device of this.devices.toReversed()) {
      const { accessPoint, address } = reachOf(device);
      const isJoined = !isPhone || (isWifiOn && accessPoint?.ssid === network);
      if (accessPoint && isJoined) Object.assign(reached, addressesOf(device, ACCESS_POINT_HOST));
      if (address && isHome) Object.assign(reached, addressesOf(device, address));
    }
    return isHome ? { ...this.outside, ...reached } : reached;
  }

  /** Changes what a test tells. In another network the links to the devices break. */
  change(settings: Partial<Settings>): void {
    const { network, isWifiOn } = this.settings;
    Object.assign(this.settings, settings);
    if (network !== this.settings.network || isWifiOn !== this.settings.isWifiOn)
      for (const device of this.devices) device.closeLinks();
  }

  /** Answers a call of a plug-in: "/phone/<plugin>/<method>", or what it tells by itself: "/phone/events". */
  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, , plugin = '', method = ''] = (request.url ?? '').split('/');
    if (plugin === 'events') return this.listen(response);
    const options = JSON.parse((await text(request)) || '{}');
    this.calls.push(method);
    const fault = this.settings.faults[method];
    if (fault === 'silent') return;
    response.writeHead(200, { 'content-type': 'application/json' });
    try {
      if (fault) throw new Error(fault);
      const result = await this.plugins[plugin]![method]!(options as never);
      response.end(JSON.stringify({ result: result ?? {} }));
    } catch (error) {
      response.end(JSON.stringify({ error: (error as Error).message }));
    }
  }

  /** Calls those who listen to an event of a plug-in: "<plugin>.<event>". */
  tell(event: string, data: unknown = {}): void {
    const message = `event: ${event}\ndata: ${JSON.stringify(data)}\n\n`;
    if (!this.listeners.size) this.untold.push(message);
    for (const listener of this.listeners) listener.write(message);
  }

  private listen(response: ServerResponse): void {
    response.writeHead(200, { 'content-type': 'text/event-stream' });
    response.write(['\n', ...this.untold].join(''));
    this.untold = [];
    this.listeners.add(response);
    response.on('close', () => this.listeners.delete(response));
  }

  /** Shows a message, if it is for this phone. */
  receive(address: string, message: Message): void {
    if (address === this.address && this.settings.push === 'granted') this.messages.push(message);
  }

  private push(): Plugin {
    const { settings } = this;
    const permission = () => ({ receive: settings.push });
    return {
      checkPermissions: permission,
      requestPermissions: async () => {
        if (settings.push === 'prompt') {
          await new Promise((resolve) => setTimeout(resolve, settings.answerAfter));
          settings.push = settings.answer;
        }
        return permission();
      },
      register: () => {
        this.address ??= `phone-${randomUUID()}`;
        this.tell('PushNotifications.registration', { value: this.address });
      },
      unregister: () => void (this.address = undefined),
      createChannel: ({ id, name }: { id: string; name: string }) => void (this.channels[id] = name),
    };
  }

  private wifi(): Plugin {
    const { settings } = this;
    const accessPoints = () => this.devices.map((device) => reachOf(device).accessPoint);
    return {
      requestPermissions: () => ({ location: settings.location }),
      isEnabled: () => ({ enabled: settings.isWifiOn }),
      startScan: () => {
        if (!settings.isLocationOn) throw new Error('Failed to start scan');
        setTimeout(() => this.tell('CapacitorWifi.networksScanned'), 300);
      },
      getAvailableNetworks: () => {
        const heard = accessPoints().flatMap((one, i) => (one ? { ssid: one.ssid, rssi: LEVELS[i] } : []));
        return { networks: settings.isLocationOn ? [{ ssid: HOME, rssi: -50 }, ...heard] : [] };
      },
      connect: ({ ssid, password }: { ssid: string; password: string }) => {
        if (!accessPoints().some((one) => one?.ssid === ssid && one.key === password))
          throw new Error('Failed to connect to network');
        this.change({ network: ssid });
      },
      disconnect: () => this.change({ network: HOME }),
    };
  }
}

const reachOf = (device: SimulatedDevice) => device.reports.reach as Reach;

const addressesOf = (device: SimulatedDevice, host: string): Addresses => ({
  [`${host}:80`]: device.webSocketPort,
  [`${host}:81`]: device.webSocketPort,
  [`${host}:10001`]: device.tcpPort,
});

/** The phones of tests. A cookie tells them apart, so that tests that run at once don't meet. */
export class Phones {
  private readonly phones: Phone[] = [];

  constructor(private readonly make: (os: string) => Promise<Phone>) {}

  of({ headers: { cookie = '' } }: IncomingMessage): Phone | undefined {
    return this.phones[Number(/\bphone=(\d+)/.exec(cookie)?.[1] ?? -1)];
  }

  /** Gives one to whoever opens the page as a phone and has none of the kind yet. */
  async hand(os: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (this.of(request)?.os === os) return;
    const phone = await this.make(os);
    response.setHeader('set-cookie', `phone=${this.phones.push(phone) - 1}; Path=/`);
  }
}
