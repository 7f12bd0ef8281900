import { Injectable } from '@angular/core';
import { CapacitorWifi } from '@capgo/capacitor-wifi';
import { Capacitor } from '@capacitor/core';
import { NO_LIMIT, platformCall, PlatformError } from './platform-error';

/** A wireless network as the phone hears it. */
export interface HeardNetwork {
  readonly ssid: string;
  /** dBm: the higher, the stronger. */
  readonly rssi: number;
}

/** The phone looks for networks only while these settings of its own are on. */
export class WifiOrLocationOff extends PlatformError {
  constructor() {
    super('failed', 'Wi-Fi or location is switched off');
  }
}

const JOINING_LIMIT = 60_000;
/** How long a phone listens, in milliseconds. */
const SCAN_LIMIT = 8000;

/** The wireless networks that the phone hears and joins. A browser can do neither. */
@Injectable({ providedIn: 'root' })
export class PhoneWifi {
  readonly canJoin = Capacitor.isNativePlatform();
  /** An iPhone tells no app which networks there are. */
  readonly canScan = Capacitor.getPlatform() === 'android';

  /** Asks for the permission, if need be. Fails with `WifiOrLocationOff` where people can help. */
  async scan(): Promise<HeardNetwork[]> {
    if (!this.canScan) throw new PlatformError('unsupported', 'only Android tells the networks around');
    const { location } = await platformCall('ask for location', () => CapacitorWifi.requestPermissions(), NO_LIMIT);
    if (location !== 'granted') throw new PlatformError('unsupported', 'location is refused');
    const { enabled } = await platformCall('Wi-Fi state', () => CapacitorWifi.isEnabled());
    if (!enabled) throw new WifiOrLocationOff();
    const hasScanned = await listen();
    const { networks } = await platformCall('networks', () => CapacitorWifi.getAvailableNetworks());
    // Where the phone only has enough of scanning, it still tells what it heard last.
    if (!hasScanned && !networks.length) throw new WifiOrLocationOff();
    return networks;
  }

  /** Also lets the app's requests go there although that network has no internet. */
  async join(ssid: string, password: string): Promise<void> {
    const network = { ssid, password, autoRouteTraffic: true };
    await platformCall(`join ${ssid}`, () => CapacitorWifi.connect(network), JOINING_LIMIT);
  }

  async leave(ssid: string): Promise<void> {
    await platformCall(`leave ${ssid}`, () => CapacitorWifi.disconnect({ ssid }));
  }
}

/** Whether the phone has listened anew: it refuses to do so too often. */
async function listen(): Promise<boolean> {
  let heard = (): void => undefined;
  const done = new Promise<void>((resolve) => (heard = resolve));
  const listener = await CapacitorWifi.addListener('networksScanned', () => heard());
  try {
    await platformCall('scan', () => CapacitorWifi.startScan().then(() => done), SCAN_LIMIT);
    return true;
  } catch {
    return false;
  } finally {
    void listener.remove();
  }
}
