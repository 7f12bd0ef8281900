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
}

/** What the development server lends a browser: "tcp" as a WebSocket, "http" for the replies of other servers. */
export const bridge = (path: string): URL => new URL(`/bridge/${path}`, location.href);

let asked: Promise<Fleet> | undefined;

export function fleet(): Promise<Fleet> {
  asked ??= fetch(bridge('fleet')).then((reply) => reply.json());
  asked.catch(() => (asked = undefined));
  return asked;
}

/** The address of a WebSocket itself, or of the simulated device or service that answers in its place. */
export async function simulated(address: string): Promise<string> {
  const { protocol, hostname, port, pathname, search } = new URL(address);
  const host = `${hostname}:${port || (protocol === 'wss:' ? 443 : 80)}`;
  const local = await fleet().then(
    ({ addresses }) => addresses[host],
    () => undefined,
  );
  return local ? `ws://${location.hostname}:${local}${pathname}${search}` : address;
}
