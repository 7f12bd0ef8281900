import { createHash, randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';

export type Challenge = 'Basic' | 'Digest';

const [USER, PASSWORD] = ['anna', 'Reef2025'];
const REALM = "Tom's tank, left";
/** A nonce is good for so many requests. */
const USES = 20;
/** In a Digest login these stand in quotes, and no others do. */
const QUOTED = ['username', 'realm', 'nonce', 'uri', 'response', 'cnonce', 'opaque'];

const md5 = (...parts: (string | undefined)[]): string => createHash('md5').update(parts.join(':')).digest('hex');

/** Asks for a login, and takes none that isn't exactly as the standard has it. */
export class CameraLogin {
  /** The counts with which each nonce was used. */
  private readonly nonces = new Map<string, Set<string>>();

  constructor(private readonly challenges: readonly Challenge[]) {}

  /** What a request without a right login is told; nothing when it may pass. */
  check({ headers: { authorization = '' }, method, url }: IncomingMessage): string[] | undefined {
    if (!this.challenges.length) return undefined;
    const [, scheme, rest = ''] = /^(\w+) (.*)$/.exec(authorization) ?? [];
    if (!this.challenges.some((challenge) => challenge === scheme)) return this.ask();
    if (scheme === 'Basic') return rest === btoa(`${USER}:${PASSWORD}`) ? undefined : this.ask();
    const uses = this.usesOf(rest, method, url);
    return uses && uses <= USES ? undefined : this.ask(!!uses);
  }

  /** How often the nonce of a right login was used, with this time. */
  private usesOf(login: string, method = '', url = ''): number | undefined {
    const parts = login.split(/, (?=\w+=)/).map((part) => /^(\w+)=(?:"(.*)"|([^",]+))$/.exec(part));
    if (!parts.every((part) => part && QUOTED.includes(part[1]!) === (part[2] !== undefined))) return undefined;
    const { nonce, response, cnonce, nc, ...told } = Object.fromEntries(
      parts.map((part) => [part![1]!, part![2] ?? part![3]!]),
    );
    const { username, realm, uri, qop, algorithm } = told;
    const isMeant = [username, realm, uri, qop, algorithm].join() === [USER, REALM, url, 'auth', 'MD5'].join();
    const counts = this.nonces.get(nonce ?? '');
    if (!isMeant || !counts || !cnonce || !/^[0-9a-f]{8}$/.test(nc ?? '') || counts.has(nc!)) return undefined;
    const expected = md5(md5(USER, REALM, PASSWORD), nonce, nc, cnonce, qop, md5(method, uri));
    return response === expected ? counts.add(nc!).size : undefined;
  }

  private ask(isStale = false): string[] {
    const nonce = randomBytes(8).toString('hex');
    this.nonces.set(nonce, new Set());
    const stale = isStale ? ', stale=true' : '';
    const texts = {
      Basic: `Basic realm="${REALM}"`,
      Digest: `Digest realm="${REALM}", qop="auth-int,auth", algorithm=MD5, nonce="${nonce}"${stale}`,
    };
    return this.challenges.map((challenge) => texts[challenge]);
  }
}
