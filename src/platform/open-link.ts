import { InjectionToken } from '@angular/core';
import type { Link, OpenLink } from '@core/link/open-link';
import { defer, from, Observable, switchMap, throwError, timeout } from 'rxjs';
import { reachable } from './development-server';
import { onThisPlatform } from './on-this-platform';
import { PlatformError } from './platform-error';
import { openTcp, openTcpOverBridge } from './tcp-link';
import { openWebSocket } from './web-socket-link';

/** The longest wait for a link to open, in milliseconds. */
const OPENING_LIMIT = 25000;

type OpenTcp = (host: string, port: number) => Observable<Link>;

const noTcp: OpenTcp = () => throwError(() => new PlatformError('unsupported', 'a browser has no TCP connections'));

const webSocket = DEVELOPMENT
  ? (url: string) => defer(() => from(reachable(url))).pipe(switchMap(openWebSocket))
  : openWebSocket;

const openLinkWith =
  (tcp: OpenTcp): OpenLink =>
  (address) =>
    (address.kind === 'tcp' ? tcp(address.host, address.port) : webSocket(address.url)).pipe(
      timeout({
        first: OPENING_LIMIT,
        with: () => throwError(() => new PlatformError('timeout', 'the link did not open in time')),
      }),
    );

/** Whether links to the raw TCP port of a device can be opened: a browser has none. */
export const HAS_TCP = new InjectionToken<boolean>('HasTcp', {
  providedIn: 'root',
  factory: () =>
    onThisPlatform(
      () => true,
      () => DEVELOPMENT,
    ),
});

/** Opens the links to devices and to the relay. */
export const OPEN_LINK = new InjectionToken<OpenLink>('OpenLink', {
  providedIn: 'root',
  factory: () =>
    onThisPlatform(
      () => openLinkWith(openTcp),
      () => openLinkWith(DEVELOPMENT ? openTcpOverBridge : noTcp),
    ),
});
