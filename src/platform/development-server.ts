/** The simulated devices and services that the development server runs. */
export interface Fleet {
  /** Which port of this machine answers in place of an address ("host:port"). */
  addresses: Record<string, number>;
}

const server = (): URL => new URL(new URLSearchParams(location.search).get('server') ?? '/', location.href);

/** What the development server lends a browser. It is the page's own server unless "?server=…" names another. */
export const bridge = (path: string): URL => new URL(`bridge/${path}`, server());

let asked: Promise<Fleet> | undefined;

export function fleet(): Promise<Fleet> {
  asked ??= fetch(bridge('fleet')).then((reply) => reply.json());
  asked.catch(() => (asked = undefined));
  return asked;
}

const DEFAULT_PORTS: Record<string, string> = { 'ws:': '80', 'http:': '80', 'wss:': '443', 'https:': '443' };

/** The URL itself, or that of the simulated device or service that answers in its place. */
export async function simulated(address: string): Promise<string> {
  const url = new URL(address);
  const host = `${url.hostname}:${url.port || DEFAULT_PORTS[url.protocol]}`;
  const port = await fleet().then(
    ({ addresses }) => addresses[host],
    () => undefined,
  );
  if (!port) return address;
  const protocol = url.protocol.startsWith('ws') ? 'ws:' : 'http:';
  return `${protocol}//${server().hostname}:${port}${url.pathname}${url.search}`;
}
