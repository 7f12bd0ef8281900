import type { PageName } from '@app/feature/tile-kind';
import { Visit } from '@app/navigation/navigation';
import { pageNamed } from '@app/navigation/page';
import { type AppAlert, type DeviceAlertType, NEW_FIRMWARE } from './app-alert';

interface Target {
  /** The page on top, and those below it that "back" leads to. */
  readonly pages: readonly PageName[];
  readonly log: string;
  /** What the page on top is told; above a list it is the one of the alert's resource. */
  readonly inputs?: (alert: AppAlert) => object;
  /** It opens over the page that is shown. */
  readonly isModal?: boolean;
}

/** Where people see to what an alert of the device is about. Nothing where the app has no page for it. */
export const TARGETS: Readonly<Record<DeviceAlertType | typeof NEW_FIRMWARE, Target | undefined>> = {
  powercut: undefined,
  mxbcom: undefined,
  dosingPump: {
    pages: ['dosing', 'dosing-tabs'],
    log: 'dosing pump page',
  },
  khw: { pages: ['kh-warden-tabs'], log: 'kh warden page' },
  ionw: { pages: ['ion-warden-tabs'], log: 'ion warden page' },
  sensor: {
    pages: ['sensors', 'sensor-tabs'],
    log: 'sensor page',
  },
  levelControl: {
    pages: ['level-controls-tabs', 'levelControlsSettings'],
    log: 'level control page',
  },
  flowSensor: { pages: ['flow-sensors'], log: 'flow sensors page' },
  feeder: { pages: ['feeding-tabs'], log: 'feeding page', inputs: () => ({ tab: 'feeder' }) },
  reminder: {
    pages: ['reminder'],
    log: 'reminders page',
    inputs: ({ resourceIndex }) => ({ confirm: resourceIndex }),
  },
  [NEW_FIRMWARE]: { pages: ['firmware-update-modal'], log: 'firmware update modal', isModal: true },
};

/** What a tap on an alert opens; nothing if it leads nowhere. */
export function alertTarget(alert: AppAlert): { visits: Visit[]; log: string; isModal?: boolean } | undefined {
  const ofApp = alert.linkPage ? { pages: [alert.linkPage], log: 'alert linkPage' } : undefined;
  const target: Target | undefined = TARGETS[alert.type as DeviceAlertType] ?? ofApp;
  if (!target) return undefined;
  const top = target.pages.length - 1;
  const inputs = target.inputs?.(alert) ?? (top ? { index: alert.resourceIndex } : {});
  const visits = target.pages.map((name, i) => new Visit(pageNamed(name)!, i === top ? inputs : {}));
  return { visits, log: target.log, isModal: target.isModal };
}
