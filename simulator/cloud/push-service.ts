import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import type { ApiQuarvDevice, Descriptions } from '@core/model/cloud-device';
import { getModelOfProduct } from '@core/model/device-models';
import { familyOfModel } from '@core/model/family-of-model';
import type { CloudDevice } from './accounts';

/** What a phone has told of itself: where it gets messages, of which devices, and the words for them. */
export interface Installation {
  readonly user: string;
  readonly quarvdevices: readonly ApiQuarvDevice[];
  readonly words: Readonly<Record<string, unknown>>;
}

export interface Message {
  readonly title: string;
  readonly text: string;
}

interface Alarm {
  readonly mask: Parameter;
  /** That of the event among those that a device reports. */
  readonly bit: number;
  readonly names: keyof Descriptions;
  readonly word: string;
}

const ALARMS: readonly Alarm[] = [
  { mask: 'SENSORALARMMASK', bit: 0, names: 'Sensor', word: 'SENSOR' },
  { mask: 'DOSERALARMMASK', bit: 2, names: 'DosingPump', word: 'DOSINGPUMP' },
];
const PERIOD = 500;

/** Sends messages to phones when a device raises an alarm. */
export class PushService {
  /** By the address that each phone has told. */
  readonly installations = new Map<string, Installation>();
  private readonly masks = new Map<string, number>();
  private timer?: ReturnType<typeof setInterval>;

  constructor(
    private readonly devices: readonly CloudDevice[],
    private readonly send: (address: string, message: Message) => void,
  ) {}

  install(address: string, installation: Installation): void {
    this.installations.set(address, installation);
    if (this.timer) return;
    // What has begun before is no news.
    this.masks.clear();
    this.look();
    this.timer = setInterval(() => this.look(), PERIOD).unref();
  }

  remove(address: string): void {
    this.installations.delete(address);
    if (this.installations.size) return;
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private look(): void {
    for (const device of this.devices) for (const alarm of ALARMS) this.compare(device, alarm);
  }

  private compare(device: CloudDevice, alarm: Alarm): void {
    const family = familyOfModel(getModelOfProduct(device.productID)?.ID ?? -1);
    if (family === undefined) return;
    const valueOf = (parameter: Parameter) => Number(device.device.get(codeOfParameter(family, parameter)) ?? 0);
    const key = `${device.device.cloudId} ${alarm.mask}`;
    const now = valueOf(alarm.mask);
    const risen = now & ~(this.masks.get(key) ?? now);
    this.masks.set(key, now);
    if (!(valueOf('PN_EVENTNEWMASK') & (1 << alarm.bit))) return;
    for (let i = 0; i < 32; i++) if (risen & (1 << i)) this.tell(device, alarm, i);
  }

  private tell({ device: { cloudId } }: CloudDevice, { names, word }: Alarm, index: number): void {
    for (const [address, { quarvdevices, words }] of this.installations) {
      const device = quarvdevices.find(({ myQuarvID }) => myQuarvID === cloudId);
      if (!device) continue;
      const wordFor = (name: string) => words[`notificationTypeName_Systemstatus_${name}`];
      const name = device.apiNotificationQuarvDevice?.descriptions[names][index];
      const text = `${wordFor('ALARM')}${name || `${wordFor(`RESOURCENAME_${word}`)} ${index + 1}`}`;
      this.send(address, { title: device.displayName ?? '', text });
    }
  }
}
