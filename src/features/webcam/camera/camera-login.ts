import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import type { Webcam } from '@core/model/webcam';
import { randomDigits } from '../random-digits';

/** What a camera asks for: the scheme and its parameters, with names in small letters. */
type Challenge = Readonly<Record<string, string>>;

export interface CameraLogin {
  /** Whoever listens can read the password. */
  readonly isReadable: boolean;
  /** The header that lets a request for the address pass. */
  headerFor(url: string): string;
}

/** Several challenges may stand in one line, and commas in their texts. */
function challengesIn(header: string): Challenge[] {
  const challenges: Record<string, string>[] = [];
  for (const [, name = '', quoted, plain] of header.matchAll(
    /([^\s=,"]+)(?:\s*=\s*(?:"((?:\\.|[^"\\])*)"|([^\s,"]*)))?/g,
  )) {
    const value = quoted?.replace(/\\(.)/g, '$1') ?? plain;
    if (value === undefined) challenges.push({ scheme: name.toLowerCase() });
    else Object.assign(challenges.at(-1) ?? {}, { [name.toLowerCase()]: value });
  }
  return challenges;
}

/**
 * The login that a camera asks for. The password is told in a readable form only if the camera offers nothing better; nothing
 * where it only knows what the app doesn't.
 */
export function loginFor(header: string, { User = '', Password = '' }: Webcam): CameraLogin | undefined {
  const challenges = challengesIn(header);
  const digests = challenges.filter(({ scheme }) => scheme === 'digest');
  const known = digests.find(({ algorithm = 'MD5' }) => /^md5(-sess)?$/i.test(algorithm));
  if (known) return new DigestLogin(known, asSent(User), asSent(Password));
  if (digests.length || !challenges.some(({ scheme }) => scheme === 'basic')) return undefined;
  const header64 = `Basic ${btoa(asSent(`${User}:${Password}`))}`;
  return { isReadable: true, headerFor: () => header64 };
}

/** HTTP digest authentication. The server's nonce lasts for many requests, which are counted. */
export class DigestLogin implements CameraLogin {
  readonly isReadable = false;
  private count = 0;

  constructor(
    private readonly challenge: Challenge,
    private readonly user: string,
    private readonly password: string,
    private readonly cnonce = randomDigits(),
  ) {}

  headerFor(url: string): string {
    const { realm = '', nonce = '', opaque, algorithm, qop } = this.challenge;
    const { pathname, search } = new URL(url);
    const uri = pathname + search;
    const offered = qop?.split(',').map((one) => one.trim().toLowerCase());
    const protection = offered && (offered.includes('auth') ? 'auth' : offered[0]);
    const nc = (++this.count).toString(16).padStart(8, '0');

    const login = digest(this.user, realm, this.password);
    const secret = /-sess$/i.test(algorithm ?? '') ? digest(login, nonce, this.cnonce) : login;
    // With "auth-int" the body counts too, which is empty.
    const request = protection === 'auth-int' ? digest('GET', uri, digest('')) : digest('GET', uri);
    const counted = protection ? [nc, this.cnonce, protection] : [];
    const quoted = { username: this.user, realm, nonce, uri, response: digest(secret, nonce, ...counted, request) };
    return `Digest ${[
      ...Object.entries(quoted).map(inQuotes),
      ...(algorithm ? [`algorithm=${algorithm}`] : []),
      ...(opaque === undefined ? [] : [inQuotes(['opaque', opaque])]),
      ...(protection ? [`qop=${protection}`, `nc=${nc}`, inQuotes(['cnonce', this.cnonce])] : []),
    ].join(', ')}`;
  }
}

const inQuotes = ([name, value]: [string, string]): string => `${name}="${value.replace(/["\\]/g, '\\$&')}"`;

const digest = (...parts: string[]): string =>
  bytesToHex(md5(Uint8Array.from(parts.join(':'), (letter) => letter.charCodeAt(0))));

/** Letters beyond those of Western Europe take several bytes. */
const asSent = (text: string): string =>
  /[^\u0000-\u00ff]/.test(text) ? String.fromCharCode(...new TextEncoder().encode(text)) : text;
