import { DataEncoding, TcpSocket, type TcpSocketPlugin } from 'capacitor-tcp-socket';
import { type Connect, fromBase64, toBase64 } from './tcp-connection';

const encoding = DataEncoding.BASE64;

/** The last byte of each message on a device's TCP port, and of no other place in it. */
const END_OF_MESSAGE = 4;

/** The shortest time that the plug-in can wait for data, in seconds. */
const READ_LIMIT = 1;

/** Milliseconds that the phone has for everything else after it has tried in vain to connect. */
const PAUSE = 1000;

const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay));

/**
 * The plug-in holds up every other call to the phone while it connects, which takes up to 10 s, and while it waits for data.
 * So it connects to one device at a time, and reads only while an answer is due.
 */
export const connectOnIPhone = (plugin: TcpSocketPlugin = TcpSocket): Connect => {
  /** Ends when the phone may connect again. */
  let free: Promise<unknown> = Promise.resolve();

  return (host, port, listener) => {
    let isClosed = false;
    let isReading = false;
    let isAnswered = false;
    let due = 0;
    let sent: Promise<unknown> = Promise.resolve();

    const opening = free.then(async () => {
      if (isClosed) throw new Error('given up');
      return (await plugin.connect({ ipAddress: host, port })).client;
    });
    free = opening.catch(() => wait(PAUSE));
    opening.then(() => listener.opened()).catch(listener.ended);

    const readAnswers = async () => {
      const client = await opening;
      while (due > 0) {
        // What the last answer led to goes out before the next read.
        await wait(0);
        await sent;
        if (isClosed) return;
        const started = Date.now();
        const { result } = await plugin.read({ client, expectLen: 512, timeout: READ_LIMIT, encoding });
        if (result) {
          const data = fromBase64(result);
          const ends = data.filter((byte) => byte === END_OF_MESSAGE).length;
          due = Math.max(0, due - ends);
          isAnswered ||= ends > 0;
          listener.received(data);
        } else if (Date.now() - started < READ_LIMIT * 900) {
          // Without data a read ends early only when the device has closed the connection.
          throw new Error('closed by the device');
        } else if (isAnswered) {
          // The newest request has its answer: those of older ones are lost.
          due = 0;
        }
      }
      isReading = false;
    };

    return {
      send: (data) => {
        sent = sent.then(async () => plugin.send({ client: await opening, data: toBase64(data), encoding }));
        sent.catch(listener.ended);
        due++;
        isAnswered = false;
        if (isReading) return;
        isReading = true;
        readAnswers().catch(listener.ended);
      },
      close: () => {
        isClosed = true;
        const disconnect = async () => plugin.disconnect({ client: await opening });
        sent.then(disconnect, disconnect).catch(() => undefined);
      },
    };
  };
};
