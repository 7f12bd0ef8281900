import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { Bridge } from './bridge';
import { command, commandCloud, inspect, inspectCloud } from './control';
import type { Fleet } from './fleet';
import { serveFile } from './static-files';

/**
 * The server behind a page under development: lends the browser what it lacks under "/bridge", lets tests reach the
 * devices under "/control", and serves the files of a folder if one is given.
 */
export function developmentServer(fleet: Fleet, hosts: string[], folder?: string): Server {
  const bridge = new Bridge(fleet.info.addresses, hosts);
  const server = createServer((request, response) => {
    const [, area, name = '', part] = (request.url ?? '').split(/[/?]/);
    if (area === 'control') void control(fleet, name, part, request, response);
    else if (area === 'bridge' && name === 'http') bridge.forwardHttp(request, response);
    else if (area === 'bridge' && name === 'fleet') sendJson(response, JSON.stringify({ ...fleet.info, hosts }));
    else if (folder) serveFile(folder, request, response);
    else response.writeHead(404).end();
  });
  bridge.serveTcp(server);
  return server;
}

/**
 * "/control/<cloud id>" tells a device's state and takes commands; with "/<code>" after it, it tells that code's value, and
 * with "/twin" it starts another device of the kind and tells where that one is. "/control/cloud" does the same for the cloud.
 */
async function control(
  fleet: Fleet,
  cloudId: string,
  part: string | undefined,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { cloud } = fleet;
  const device = fleet.devices.find((device) => String(device.cloudId) === cloudId);
  if (!device && cloudId !== 'cloud') return void response.writeHead(404).end('No device has this cloud id.');
  try {
    const isPost = request.method === 'POST';
    if (!device) {
      if (isPost) commandCloud(cloud, await text(request));
      return sendJson(response, inspectCloud(cloud));
    }
    if (isPost && part === 'twin') return sendJson(response, JSON.stringify(await fleet.addTwin(device.cloudId)));
    if (isPost) command(device, await text(request));
    sendJson(response, inspect(device, part));
  } catch (error) {
    response.writeHead(400).end(String(error));
  }
}

function sendJson(response: ServerResponse, json: string): void {
  response.writeHead(200, { 'content-type': 'application/json' }).end(json);
}
