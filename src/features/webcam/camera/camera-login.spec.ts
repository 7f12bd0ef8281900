/*
 * Checks which login is chosen from a camera's challenge line and how its header is worded. One
 * test pins a whole digest header; the table runs challenge lines through loginFor and matches the
 * header made for one address, or expects no login.
 */
import { expect, it } from 'vitest';
import { DigestLogin, loginFor } from './camera-login';

it('logs in as the example of the standard does', () => {
  const challenge = {
    realm: 'testrealm@host.com',
    qop: 'auth,auth-int',
    nonce: 'dcd98b7102dd2f0e8b11d0f600bfb0c093',
    opaque: '5ccc069c403ebaf9f0171e9517f40e41',
  };
  // The fixed cnonce replaces the random one, which would change the response hash on each run. A
  // fresh login counts from one, hence nc=00000001.
  const login = new DigestLogin(challenge, 'Mufasa', 'Circle Of Life', '0a4f113b');
  expect(login.headerFor('http://www.nowhere.org/dir/index.html')).toBe(
    'Digest username="Mufasa", realm="testrealm@host.com", nonce="dcd98b7102dd2f0e8b11d0f600bfb0c093", ' +
      'uri="/dir/index.html", response="6629fae49393a05397450978507c4ef1", ' +
      'opaque="5ccc069c403ebaf9f0171e9517f40e41", qop=auth, nc=00000001, cnonce="0a4f113b"',
  );
});

/**
 * Without a qop the header must end at the response, with no nc or cnonce.
 */
const DIGEST = 'Digest realm="Cam 1, \\"garden\\"", nonce="n1"';
const camera = { User: 'anna', Password: 'Reef2025' };

it.each([
  [
    'what was asked for, and no more',
    DIGEST,
    /^Digest username="anna", realm="Cam 1, \\"garden\\"", .*response="\w{32}"$/,
  ],
  ['the better of two challenges in one line', `Basic realm="Tom's tank", ${DIGEST}`, /^Digest .*"Cam 1/],
  ['the one of two that it knows', `Digest realm="new", nonce="n2", algorithm=SHA-256, ${DIGEST}`, /"Cam 1/],
  ['aloud where there is nothing better', 'Basic realm="Tom\'s tank, left"', /^Basic YW5uYTpSZWVmMjAyNQ==$/],
  ['nothing where only the unknown is better', 'Digest realm="new", algorithm=SHA-256, Basic realm="x"', undefined],
  ['nothing to strangers', 'Negotiate', undefined],
])('tells a camera %s', (_, header, told) => {
  const login = loginFor(header, camera);
  if (told) expect(login?.headerFor('http://cam/snap.jpg?res=hi')).toMatch(told);
  else expect(login).toBeUndefined();
});
