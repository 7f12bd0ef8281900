import type { Resource } from '@app/feature/bound-rows';
import { Family, isDosingPump } from '@core/model/family';
import { type DeviceVersions, supports } from '@core/model/limits/supports';

/** What a push message can tell of an event: that it begins, that it goes on, and that it is over. */
export const EVENT_KINDS = ['NEW', 'ONGOING', 'OVER'] as const;
export type EventKind = (typeof EVENT_KINDS)[number];

const ofAll = () => true;
const ofControllers = (device: DeviceVersions) => !isDosingPump(device);
const ofLargeDevices = ({ family }: DeviceVersions) => family !== Family.MedrixMini;
const withFeeders = (device: DeviceVersions) =>
  supports(device, 'pushNotificationsValidation', 'minFirmwareAutofeeder');

/** Where events come from, in the order of the screen; `bit` is the place of each in the device's masks. */
export const EVENT_SOURCES = [
  { source: 'eventSourceSensorAlarm', text: 'SENSORALARM', bit: 0, isIn: ofControllers },
  { source: 'eventSourceLevelLeakageAlarm', text: 'LEVELLEAKAGEALARM', bit: 1, isIn: ofAll },
  { source: 'eventSourceDodevAlarm', text: 'DOSERALARM', bit: 2, isIn: ofLargeDevices },
  { source: 'eventSourceDodevWarning', text: 'DOSERWARNING', bit: 3, isIn: ofLargeDevices },
  { source: 'eventSourceMaintenance', text: 'MAINTENANCE', bit: 4, isIn: ofControllers },
  { source: 'eventSourceFeedpause', text: 'FEEDPAUSE', bit: 5, isIn: ofControllers },
  { source: 'eventSourceFeederAlarm', text: 'FEEDERALARM', bit: 9, isIn: withFeeders },
  { source: 'eventSourceFeederWarning', text: 'FEEDERWARNING', bit: 10, isIn: withFeeders },
  { source: 'eventSourceWaterchange', text: 'WATERCHANGE', bit: 6, isIn: ofAll },
  { source: 'eventSourceKHWarden', text: 'KHWARDEN', bit: 7, isIn: ofLargeDevices },
  { source: 'eventSourceIONWarden', text: 'IONWARDEN', bit: 8, isIn: ofLargeDevices },
] as const;
export type EventSource = (typeof EVENT_SOURCES)[number];

export const eventSourcesOf = (device: DeviceVersions): readonly EventSource[] =>
  EVENT_SOURCES.filter(({ isIn }) => isIn(device));

export type EventField = `${EventSource['source']}_${EventKind}`;

/** Of which events a device lets phones know. */
export interface NotificationsPagePara extends Resource, Record<EventField, boolean | null> {
  /** In a unit that no device tells. */
  repeatTime: number | null;
}

/** The same answer for all sources. */
export function eventsWith(isOn: Record<EventKind, boolean | null>, repeatTime: number | null): NotificationsPagePara {
  const fields = EVENT_SOURCES.flatMap(({ source }) => EVENT_KINDS.map((kind) => [`${source}_${kind}`, isOn[kind]]));
  return { resourceIndex: 0, repeatTime, ...(Object.fromEntries(fields) as Record<EventField, boolean | null>) };
}
