import { registerPlugin } from '@capacitor/core';
import { type Connect, fromBase64, toBase64 } from './tcp-connection';

/** The app's own plug-in, in `plugins/tcp`. None of its calls waits for the network, and it sends in the order of the calls. */
export interface TcpPlugin {
  /**
   * Returns the connection's name. Calls back once it is open, then with what arrives, and last with the error that has
   * ended it.
   */
  open(
    address: { host: string; port: number },
    told: (event: { data?: string } | null, error?: unknown) => void,
  ): Promise<string>;
  send(message: { connection: string; data: string }): Promise<void>;
  close(options: { connection: string }): Promise<void>;
}

export const connectOnAndroid =
  (plugin: TcpPlugin = registerPlugin<TcpPlugin>('Tcp')): Connect =>
  (host, port, listener) => {
    const opening = plugin.open({ host, port }, (event, error) => {
      if (!event) listener.ended(error);
      else if (event.data === undefined) listener.opened();
      else listener.received(fromBase64(event.data));
    });
    const call = (what: (connection: string) => Promise<void>) => void opening.then(what).catch(listener.ended);
    // A phone without the plug-in says so at once.
    opening.catch(listener.ended);
    return {
      send: (data) => call((connection) => plugin.send({ connection, data: toBase64(data) })),
      close: () => call((connection) => plugin.close({ connection })),
    };
  };
