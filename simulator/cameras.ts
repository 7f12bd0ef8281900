import { readFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { type Challenge, CameraLogin } from './camera-login';
import { listen, urlOf } from './servers';

/** Where the cameras are, each in a folder of its own. */
export const CAMERA_HOST = '198.18.255.1';

/** By the folder, the logins that a camera offers. */
const LOGINS: Record<string, readonly Challenge[]> = {
  open: [],
  basic: ['Basic'],
  digest: ['Digest'],
  both: ['Basic', 'Digest'],
};
const VIEWS = ['left', 'middle', 'right'];
const PICTURES = 4;
const read = (name: string): Buffer => readFileSync(`simulator/cameras/${name}`);

/** What a test can make a camera do wrong. */
interface CameraFaults {
  /** Requests stay open, but nothing is answered. */
  silent?: boolean;
  /** Milliseconds before each answer. */
  delay?: number;
  /** The next picture ends in its middle. */
  broken?: boolean;
  /** In a stream, the length that each picture announces: another one than its own, or none. */
  length?: number | 'none';
  /** There is nothing at its addresses. */
  missing?: boolean;
}

interface CameraRequest {
  time: number;
  path: string;
  /** How the request has logged in, and what it told for that. */
  login?: string;
  /** How many requests the camera has open, with this one. */
  open: number;
  status?: number;
}

class Camera {
  readonly login: CameraLogin;
  readonly faults: CameraFaults = {};
  open = 0;
  private view = 1;
  private shown = 0;

  constructor(challenges: readonly Challenge[]) {
    this.login = new CameraLogin(challenges);
  }

  picture(): Buffer {
    const picture = read(`${this.view * PICTURES + (this.shown++ % PICTURES) + 1}.jpg`);
    if (!this.faults.broken) return picture;
    this.faults.broken = false;
    return picture.subarray(0, 300);
  }

  /** To the side it was told; any other way brings it back to the middle. */
  move(way: string | null): void {
    const side = VIEWS.indexOf(way ?? '');
    this.view = side < 0 ? 1 : Math.min(Math.max(this.view + side - 1, 0), VIEWS.length - 1);
  }
}

/** Network cameras: each shows a picture, a stream and a clip of a tank, and can be turned. */
export class Cameras {
  port = 0;
  readonly log: CameraRequest[] = [];
  private readonly cameras = new Map(Object.entries(LOGINS).map(([name, logins]) => [name, new Camera(logins)]));
  private readonly server = createServer((request, response) => void this.answer(request, response));

  async start(): Promise<void> {
    this.port = await listen(this.server);
  }

  stop(): void {
    this.server.close();
    this.server.closeAllConnections();
  }

  /** Changes what is wrong with a camera. */
  tell(faults: Record<string, CameraFaults>): void {
    for (const [name, change] of Object.entries(faults)) Object.assign(this.cameras.get(name)!.faults, change);
  }

  inspect() {
    return { log: this.log, open: Object.fromEntries([...this.cameras].map(([name, { open }]) => [name, open])) };
  }

  private async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname, searchParams } = urlOf(request);
    const [, folder = '', file] = pathname.split('/');
    const camera = this.cameras.get(folder);
    if (!camera) return void response.writeHead(404).end();
    camera.open++;
    response.on('close', () => camera.open--);
    const { authorization } = request.headers;
    const entry: CameraRequest = { time: Date.now(), path: request.url!, login: authorization, open: camera.open };
    this.log.push(entry);
    response.on('finish', () => (entry.status = response.statusCode));

    const { silent, delay = 0, missing } = camera.faults;
    if (silent) return;
    await wait(delay);
    const challenges = camera.login.check(request);
    if (challenges) return void response.writeHead(401, { 'www-authenticate': challenges }).end('Who are you?');
    if (missing) return void response.writeHead(404).end();
    const send = (type: string, body: Buffer) => response.writeHead(200, { 'content-type': type }).end(body);
    if (file === 'snap.jpg') return void send('image/jpeg', camera.picture());
    if (file === 'clip.webm') return void send('video/webm', read('clip.webm'));
    if (file === 'stream.mjpg') return stream(camera, response);
    if (file !== 'ptz') return void response.writeHead(404).end();
    camera.move(searchParams.get('move'));
    response.writeHead(204).end();
  }
}

/** Ten pictures a second. As with many cameras, the boundary behind a picture comes with the next one. */
function stream(camera: Camera, response: ServerResponse): void {
  response.writeHead(200, { 'content-type': 'multipart/x-mixed-replace; boundary=picture' });
  const send = () => {
    const picture = camera.picture();
    const { length = picture.length } = camera.faults;
    const size = length === 'none' ? '' : `Content-Length: ${length}\r\n`;
    response.write(`\r\n--picture\r\nContent-Type: image/jpeg\r\n${size}\r\n`);
    response.write(picture);
  };
  send();
  const timer = setInterval(send, 100);
  response.on('close', () => clearInterval(timer));
}
