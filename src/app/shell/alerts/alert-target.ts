import type { PageName } from '@app/feature/tile-kind';
import { Visit } from '@app/navigation/navigation';
import { pageNamed } from '@app/navigation/page';
import type { AppAlert } from './app-alert';

interface Target {
  /** The page on top, and those below it that "back" leads to. */
  readonly pages: readonly PageName[];
  readonly inputs?: (alert: AppAlert) => object;
  readonly log: string;
}

/** Where people see to what an alert of the device is about. */
const TARGETS: Readonly<Record<string, Target>> = {
  dosingPump: {
    pages: ['dosing', 'dosing-tabs'],
    inputs: ({ resourceIndex }) => ({ Index: resourceIndex }),
    log: 'dosing pump page',
  },
  khw: { pages: ['kh-warden-tabs'], log: 'kh warden page' },
  ionw: { pages: ['ion-warden-tabs'], log: 'ion warden page' },
  sensor: {
    pages: ['sensors', 'sensor-tabs'],
    inputs: ({ resourceIndex, title }) => ({ sensorIndex: resourceIndex, sensorName: title }),
    log: 'sensor page',
  },
  levelControl: {
    pages: ['level-controls-tabs', 'levelControlsSettings'],
    inputs: ({ resourceIndex }) => ({ Index: resourceIndex }),
    log: 'level control page',
  },
  flowSensor: { pages: ['flow-sensors'], log: 'flow sensors page' },
};

/** What a tap on an alert opens; nothing if it leads nowhere. */
export function alertTarget(alert: AppAlert): { visits: Visit[]; log: string } | undefined {
  const { pages, inputs, log } = TARGETS[alert.type] ?? {
    pages: alert.linkPage ? [alert.linkPage] : [],
    inputs: undefined,
    log: 'alert linkPage',
  };
  const found = pages.flatMap((name) => pageNamed(name) ?? []);
  if (!found.length || found.length < pages.length) return undefined;
  return { visits: found.map((page, i) => new Visit(page, i === found.length - 1 ? inputs?.(alert) : {})), log };
}
