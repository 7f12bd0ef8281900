import type { CodeRow } from '@app/feature/code-row';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import type { Parameter } from '@core/model/codes/parameter';
import type { QuarvDevice } from '@core/model/quarv-device';
import { EVENT_SOURCES, type EventKind, eventsWith, type NotificationsPagePara } from './push-event-model';

/** Bits that stand for nothing are cleared. */
function mask(code: Parameter, kind: EventKind): CodeRow<NotificationsPagePara> {
  const bits = Object.fromEntries(EVENT_SOURCES.map(({ source, bit }) => [`${source}_${kind}`, bit]));
  return { code, ...packed<NotificationsPagePara>(bits, 'cleared') };
}

const PUSH_EVENTS: Table<NotificationsPagePara> = {
  empty: eventsWith({ NEW: null, ONGOING: null, OVER: null }, null),
  rows: [
    mask('PN_EVENTNEWMASK', 'NEW'),
    mask('PN_EVENTONGOINGMASK', 'ONGOING'),
    mask('PN_EVENTOVERMASK', 'OVER'),
    { code: 'PN_REPEATTIME', field: 'repeatTime' },
  ],
};

export const pushEventsOf = (device: QuarvDevice) => new DeviceResources(device, PUSH_EVENTS);
