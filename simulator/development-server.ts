import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { Bridge } from './bridge';
import { command, commandCloud, inspect, inspectCloud } from './control';
import type { Fleet } from './fleet';
import { type Phone, Phones } from './phone';
import { isFromHere, urlOf } from './servers';
import { serveFile } from './static-files';

/**
 * The server behind a page under development: lends the browser what it lacks under "/bridge", lets tests reach the
 * devices under "/control", and serves the files of a folder if one is given. A page opened with `?phone=` has a phone of
 * its own under "/phone".
 */
export function developmentServer(fleet: Fleet, hosts: string[], folder?: string): Server {
  const phones = new Phones((os) => fleet.newPhone(os));
  const addressesFor = (request: IncomingMessage) => (phones.of(request) ?? fleet.browser).addresses;
  const bridge = new Bridge(addressesFor, hosts);
  const open = async (folder: string, request: IncomingMessage, response: ServerResponse) => {
    const os = urlOf(request).searchParams.get('phone');
    if (os) await phones.hand(os, request, response);
    serveFile(folder, request, response);
  };
  const server = createServer((request, response) => {
    const [, area, name = '', part] = (request.url ?? '').split(/[/?]/);
    const phone = phones.of(request);
    const isFile = !['control', 'phone', 'bridge'].includes(area ?? '');
    if (!isFile && !isFromHere(request)) response.writeHead(403).end('Only pages of this machine may ask for this.');
    else if (area === 'control') void control(fleet, phone, name, part, request, response);
    else if (area === 'phone' && phone) void phone.answer(request, response);
    else if (area === 'bridge' && name === 'http') bridge.forwardHttp(request, response);
    else if (area === 'bridge' && name === 'fleet')
      sendJson(response, JSON.stringify({ ...fleet.info, addresses: addressesFor(request), hosts }));
    else if (folder) void open(folder, request, response);
    else response.writeHead(404).end();
  });
  bridge.serveTcp(server);
  return server;
}

/**
 * "/control/<cloud id>" tells a device's state and takes commands; with "/<code>" after it, it tells that code's value, and
 * with "/twin" it starts another device of the kind and tells where that one is. "/control/cloud" does the same for the cloud,
 * "/control/cameras" for the cameras, "/control/phone" for the phone of whoever asks.
 */
async function control(
  fleet: Fleet,
  phone: Phone | undefined,
  cloudId: string,
  part: string | undefined,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { cameras, cloud } = fleet;
  const devices = [...(phone ?? fleet.browser).devices, ...fleet.devices];
  const device = devices.find((device) => String(device.cloudId) === cloudId);
  if (!device && !['cloud', 'cameras'].includes(cloudId) && !(phone && cloudId === 'phone'))
    return void response.writeHead(404).end('No device has this cloud id.');
  try {
    const isPost = request.method === 'POST';
    if (cloudId === 'cameras') {
      if (isPost) cameras.tell(JSON.parse(await text(request)));
      return sendJson(response, JSON.stringify(cameras.inspect()));
    }
    if (phone && cloudId === 'phone') {
      if (isPost) phone.change(JSON.parse(await text(request)));
      const { settings, calls, channels, messages } = phone;
      return sendJson(response, JSON.stringify({ ...settings, calls, channels, messages }));
    }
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
