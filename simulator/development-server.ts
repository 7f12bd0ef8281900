import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { Bridge } from './bridge';
import { command, inspect } from './control';
import type { Fleet } from './fleet';
import { serveFile } from './static-files';

/**
 * The server behind a page under development: lends the browser what it lacks under "/bridge", lets tests reach the
 * devices under "/control/<cloud id>", and serves the files of a folder if one is given.
 */
export function developmentServer(fleet: Fleet, hosts: string[], folder?: string): Server {
  const bridge = new Bridge(fleet.info.addresses, hosts);
  const server = createServer((request, response) => {
    const [, area, name = '', code] = (request.url ?? '').split(/[/?]/);
    if (area === 'control') void control(fleet, name, code, request, response);
    else if (area === 'bridge' && name === 'http') bridge.forwardHttp(request, response);
    else if (area === 'bridge' && name === 'fleet') sendJson(response, JSON.stringify(fleet.info));
    else if (folder) serveFile(folder, request, response);
    else response.writeHead(404).end();
  });
  bridge.serveTcp(server);
  return server;
}

async function control(
  { devices }: Fleet,
  cloudId: string,
  code: string | undefined,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const device = devices.find((device) => String(device.cloudId) === cloudId);
  if (!device) return void response.writeHead(404).end('No device has this cloud id.');
  try {
    if (request.method === 'POST') command(device, await text(request));
    sendJson(response, inspect(device, code));
  } catch (error) {
    response.writeHead(400).end(String(error));
  }
}

function sendJson(response: ServerResponse, json: string): void {
  response.writeHead(200, { 'content-type': 'application/json' }).end(json);
}
