import { type IncomingMessage, request as httpRequest, type Server, type ServerResponse } from 'node:http';
import { request as httpsRequest } from 'node:https';
import { connect } from 'node:net';
import { bytesOfMessage, isFromHere, serveWebSocket, urlOf } from './servers';

const NOT_ALLOWED = 'This is no simulated device. Others are reached by name: npm start -- --hosts=192.168.1.20';

/** Lends a browser what it lacks, TCP and the replies of other servers, but only to reach the given targets. */
export class Bridge {
  constructor(
    /** Which port of this machine answers in place of an address ("host:port"), for whoever asks. */
    private readonly addressesFor: (request: IncomingMessage) => Record<string, number>,
    /** Further hosts that may be reached, at any port. */
    private readonly hosts: string[],
  ) {}

  /**
   * Passes an HTTP request on to the URL in its header "x-bridge-url", and the reply back. Without one it answers why, under
   * the header "x-bridge-failed". A browser would report any error status as a fault of the page: that of a reply is told under
   * "x-bridge-status". A picture element, which can't send headers, names the URL in the query.
   */
  forwardHttp(request: IncomingMessage, response: ServerResponse): void {
    const refuse = (reason: string) => {
      if (response.headersSent) response.destroy();
      else response.writeHead(200, { 'content-type': 'text/plain', 'x-bridge-failed': 'true' }).end(reason);
    };
    const { 'x-bridge-url': named, ...headers } = request.headers;
    const url = URL.parse(String(named ?? urlOf(request).searchParams.get('url')));
    if (!url?.protocol.startsWith('http')) return refuse('The header "x-bridge-url" must hold an HTTP address.');
    const target = this.find(request, url.hostname, Number(url.port) || (url.protocol === 'https:' ? 443 : 80));
    if (!target) return refuse(NOT_ALLOWED);

    const send = url.protocol === 'https:' && !target.isSimulated ? httpsRequest : httpRequest;
    const path = url.pathname + url.search;
    const forwarded = send({ ...target, method: request.method, path, headers: { ...headers, host: url.host } });
    forwarded.on('response', (reply) => {
      const { statusCode: status = 502 } = reply;
      if (named && status >= 400) response.writeHead(200, { ...reply.headers, 'x-bridge-status': `${status}` });
      else {
        // Else the browser would open a window for the login.
        delete reply.headers['www-authenticate'];
        response.writeHead(status, reply.headers);
      }
      reply.pipe(response).on('error', () => reply.destroy());
    });
    forwarded.on('error', (error: NodeJS.ErrnoException) => refuse(unreachable(url.host, error)));
    response.on('close', () => forwarded.destroy());
    request.pipe(forwarded);
  }

  /** Serves "/bridge/tcp?host=H&port=P": the text "open" once the connection stands, then its bytes both ways. */
  serveTcp(server: Server): void {
    serveWebSocket(server, '/bridge/tcp', (webSocket, request) => {
      if (!isFromHere(request)) return webSocket.terminate();
      const { searchParams } = urlOf(request);
      const [host, port] = [searchParams.get('host') ?? '', Number(searchParams.get('port'))];
      const target = this.find(request, host, port);
      if (!target) return webSocket.close(1008, NOT_ALLOWED);

      const socket = connect({ ...target, noDelay: true });
      socket.on('connect', () => webSocket.send('open'));
      socket.on('data', (data) => webSocket.send(data));
      socket.on('error', (error) => webSocket.close(1011, unreachable(`${host}:${port}`, error)));
      socket.on('close', () => webSocket.close(1000, `${host}:${port} closed the connection`));
      webSocket.on('message', (data) => socket.write(bytesOfMessage(data)));
      webSocket.on('close', () => socket.destroy());
    });
  }

  private find(
    request: IncomingMessage,
    host: string,
    port: number,
  ): { host: string; port: number; isSimulated: boolean } | undefined {
    const addresses = this.addressesFor(request);
    const isLocal = ['localhost', '127.0.0.1'].includes(host) && Object.values(addresses).includes(port);
    const simulated = isLocal ? port : addresses[`${host}:${port}`];
    if (simulated) return { host: '127.0.0.1', port: simulated, isSimulated: true };
    return this.hosts.includes(host) && port > 0 && port < 65536 ? { host, port, isSimulated: false } : undefined;
  }
}

function unreachable(host: string, { code }: NodeJS.ErrnoException): string {
  return `${host} can't be reached (${code}).`;
}
