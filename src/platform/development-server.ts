import { isSimulatedPhone } from './on-this-platform';
import { PlatformError } from './platform-error';

/** What the development server runs beside the page: simulated devices and a cloud. */
export interface Fleet {
  devices: {
    name: string;
    host: string;
    port: string;
    productId: number;
    /** One of the `DEVICEMODEL_` constants. */
    deviceModel: number;
    cloudId: number;
    serialNumber: number;
    connectionType: number;
    communicationProtocol: number;
  }[];
  /** Which port of this machine answers in place of an address ("host:port"). */
  addresses: Record<string, number>;
  /** Further hosts that may be reached. */
  hosts: string[];
}

/** What the development server lends a browser: "tcp" as a WebSocket, "http" for the replies of other servers. */
export const bridge = (path: string): URL => new URL(`/bridge/${path}`, location.href);

let asked: Promise<Fleet> | undefined;

/** As the page has found it first, or as it is now: a phone changes from one network to another. */
export function fleet(isNow = isSimulatedPhone): Promise<Fleet> {
  if (isNow) asked = undefined;
  asked ??= fetch(bridge('fleet')).then((reply) => reply.json());
  asked.catch(() => (asked = undefined));
  return asked;
}

/**
 * The address at which a WebSocket is answered: by a simulated device or service, or by the address itself if the server was
 * started with its host. A slip of the keyboard must not reach real equipment.
 */
export async function reachable(address: string): Promise<string> {
  const { protocol, hostname, port, pathname, search } = new URL(address);
  const host = `${hostname}:${port || (protocol === 'wss:' ? 443 : 80)}`;
  // An installed app has no such server beside it.
  const first = await fleet().catch(() => undefined);
  // A new device may have moved to the home network since.
  const served = first?.addresses[host] ? first : await fleet(true).catch(() => undefined);
  const local = served?.addresses[host];
  if (local) return `ws://${location.hostname}:${local}${pathname}${search}`;
  if (served && !served.hosts.includes(hostname)) throw new PlatformError('failed', `${host}: no simulated device`);
  return address;
}
