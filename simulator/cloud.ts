import { createCipheriv, createDecipheriv } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { ApiLightsource } from '@core/model/light-spectrum';
import lzString from 'lz-string';
import { type Account, CloudDevice, START_OWNERS, startAccounts } from './cloud/accounts';
import { ACTIONS, type CloudState, find, OPEN_ACTIONS, type Parameters, Refusal } from './cloud/actions';
import { type Message, PushService } from './cloud/push-service';
import { sampleLightSources } from './cloud/light-sources';
import type { SimulatedDevice } from './device-types';
import type { DefinitionFault } from './parameter-definitions';
import { urlOf } from './servers';

const { compressToEncodedURIComponent, decompressFromEncodedURIComponent } = lzString;

/** With it the app of a development build enciphers passphrases. */
const CIPHER_KEY = '0123456789012345';
const CIPHER = ['aes-128-cbc', CIPHER_KEY, CIPHER_KEY] as const;

/** The second one is older, and only has the light sources. */
const HANDLERS = ['/api/v2/Handler.ashx', '/api-quarv/v1/Handler.ashx'];
const HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'content-type, access-control-allow-origin',
};

/** A request as the app has put it together. */
export interface CloudRequest {
  'X-ActionType'?: string;
  'X-ActionParams'?: Parameters;
  'X-Auth'?: { authUserName?: string; authPassphrase?: string };
}

/** What goes wrong with one answer. */
export interface CloudFault {
  /** Milliseconds until it leaves. */
  delay?: number;
  silent?: boolean;
  /** HTTP 500. */
  fails?: boolean;
  /** The action is done, but nobody hears of it. */
  lost?: boolean;
  /** In place of that of the action, which isn't done then. */
  status?: number;
  noData?: boolean;
  /** Only where the entries of this source of a logbook are asked for. */
  source?: number;
  /** Only where it is about the device with this cloud id: tests that run at once don't meet. */
  device?: number;
}

/** These tell an account that isn't confirmed so, and answer it all the same. */
const ACTIONS_FOR_UNCONFIRMED = ['getAuthentication', 'getQuarvDevices'];

/** The cloud service: accounts, their devices, and copies of what their phones keep. */
export class Cloud implements CloudState {
  readonly accounts = startAccounts();
  readonly devices: CloudDevice[] = [];
  readonly requests: CloudRequest[] = [];
  readonly sentCodes: { userName: string; code: string }[] = [];
  readonly push = new PushService(this.devices, (address, message) => this.notify(address, message));
  lightSources: readonly ApiLightsource[] = sampleLightSources();
  /** What goes wrong with the next answers, by action. */
  readonly faults: Record<string, CloudFault[]> = {};
  /** What is wrong with the maker's lists of settings, by the names of the files. */
  readonly definitionFaults: Record<string, DefinitionFault> = {};

  /** `told` gets the e-mails that the cloud sends, and `notify` the messages for the phone with this address. */
  constructor(
    private readonly told: (mail: string) => void = () => undefined,
    private readonly notify: (address: string, message: Message) => void = () => undefined,
  ) {}

  /** A device has gone online for the first time. */
  add(device: SimulatedDevice, productId: number): void {
    const added = new CloudDevice(device, productId, device.name);
    this.devices.push(added);
    // Those that tests add later are nobody's.
    const isKnown = this.devices.filter(({ device: { name } }) => name === device.name).length === 1;
    const { owner, forAnna } = (isKnown && START_OWNERS[device.name]) || {};
    added.owner = owner;
    if (forAnna !== undefined) added.shares.push({ userName: 'anna@example.com', permissions: forAnna });
  }

  sendCode(userName: string, code: string): void {
    this.sentCodes.push({ userName, code });
    this.told(`The cloud has sent the code ${code} to ${userName}`);
  }

  /** Answers a request for an action; false: the request is for somebody else. */
  answers(request: IncomingMessage, response: ServerResponse): boolean {
    if (!HANDLERS.includes(urlOf(request).pathname)) return false;
    if (request.method === 'OPTIONS') response.writeHead(204, HEADERS).end();
    else void this.answer(request, response);
    return true;
  }

  private async answer(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    const { http, json } = await this.reply(await text(incoming));
    response.writeHead(http, { ...HEADERS, ...(json && { 'content-type': 'application/json' }) }).end(json);
  }

  /** What it answers to the body of a request: the status of HTTP and, where that is 200, the cloud's own reply. */
  async reply(body: string): Promise<{ http: number; json?: string }> {
    const request = decode(body);
    if (!request) return { http: 400 };
    this.requests.push(request);
    const fault = this.faultOf(request) ?? {};
    if (fault.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay));
    if (fault.silent) return new Promise(() => undefined);
    if (fault.fails) return { http: 500 };
    const { status, data } = fault.status ? { status: fault.status, data: undefined } : this.perform(request);
    if (fault.lost) return { http: 500 };
    const Data = fault.noData
      ? undefined
      : compressToEncodedURIComponent(JSON.stringify(data === undefined ? 'OK' : data));
    return { http: 200, json: JSON.stringify({ Status: status, Data }) };
  }

  private faultOf(request: CloudRequest): CloudFault | undefined {
    const { sourceIDs, myQuarvID, apiQuarvDevice } = request['X-ActionParams'] ?? {};
    const faults = this.faults[actionOf(request)] ?? [];
    const next = faults.findIndex(
      ({ source, device }) =>
        (source === undefined || sourceIDs?.includes(source)) &&
        (device === undefined || device === (myQuarvID ?? apiQuarvDevice?.myQuarvID)),
    );
    return next < 0 ? undefined : faults.splice(next, 1)[0];
  }

  private perform(request: CloudRequest): { status: number; data?: unknown } {
    const name = actionOf(request);
    const parameters = request['X-ActionParams'] ?? {};
    try {
      const [open, closed] = [OPEN_ACTIONS[name], ACTIONS[name]];
      if (open) return { status: 200, data: open(this, parameters) };
      const account = this.login(request);
      const isUnconfirmed = !account.isConfirmed && ACTIONS_FOR_UNCONFIRMED.includes(name);
      return closed ? { status: isUnconfirmed ? 993 : 200, data: closed(this, parameters, account) } : { status: 400 };
    } catch (error) {
      if (error instanceof Refusal) return { status: error.status };
      throw error;
    }
  }

  private login({ 'X-Auth': login, 'X-ActionParams': parameters }: CloudRequest): Account {
    const account = find(this, login?.authUserName);
    if (!account || decipher(login?.authPassphrase) !== account.passphrase) throw new Refusal(901);
    const { authAccountName = account.user.UserName } = parameters ?? {};
    if (authAccountName !== account.user.UserName) throw new Refusal(902);
    return account;
  }
}

/** The older interface has it among the parameters alone. */
const actionOf = ({ 'X-ActionType': name, 'X-ActionParams': parameters }: CloudRequest): string =>
  name ?? (parameters?.context === 'ApiActionLightsource' ? parameters.type : undefined) ?? '';

/** Most requests are compressed; those of push messages come as they are. */
function decode(body: string): CloudRequest | undefined {
  try {
    const isPlain = body.startsWith('{');
    const request = JSON.parse(isPlain ? body : decompressFromEncodedURIComponent(body));
    return isPlain && !request['X-ActionType'].startsWith('ApiActionNotifications.') ? undefined : request;
  } catch {
    return undefined;
  }
}

/** A passphrase as the app keeps and sends it. */
export function encipher(passphrase: string): string {
  const cipher = createCipheriv(...CIPHER);
  return Buffer.concat([cipher.update(passphrase, 'utf8'), cipher.final()]).toString('base64');
}

function decipher(enciphered = ''): string | undefined {
  try {
    const cipher = createDecipheriv(...CIPHER);
    return Buffer.concat([cipher.update(enciphered, 'base64'), cipher.final()]).toString('utf8');
  } catch {
    return undefined;
  }
}
