import { SensorType } from '@core/model/sensor-type';
import type { DeviceState, Feature, Parameter, WebRequest } from '../device-types';

/** How the codes of a channel follow each other. */
enum Place {
  Source,
  Type,
  Offset,
  Group,
  Sensor,
  Props,
}
enum Source {
  Sensor = 1,
  File = 2,
}

/** The first one follows the first sensor and adds half a degree, the second one holds a plan of pH values. */
const CHANNELS = [
  [Source.Sensor, SensorType.TEMP, 5, 1, 0, 1],
  [Source.File, SensorType.PH, 0, 1, 0, 1],
];

/** From each of these days on, in every year, a pH in hundredths. */
const PLAN = [
  [new Date(Date.UTC(2026, 0, 1)), 820],
  [new Date(Date.UTC(2026, 3, 1)), 825],
  [new Date(Date.UTC(2026, 6, 1)), 830],
  [new Date(Date.UTC(2026, 9, 1)), 815],
] as const;

const DAY = 86_400_000;
const EPOCH = Date.UTC(2000, 0, 1);
const USES_CHANNEL = 256;
const [HEADER, RECORD] = [6, 6];

const filesOf = new WeakMap<DeviceState, Map<number, Buffer>>();

/** Channels from which sensors take their nominal value, and the web server that keeps the plans of some. */
export const dynamicNominalValues: Feature = (device) => {
  if (!device.count('DYNAMICNOMINALVALUE1_SOURCETYPE')) return;
  const files = new Map([[1, planFile()]]);
  filesOf.set(device, files);
  CHANNELS.forEach((values, channel) =>
    values.forEach((value, place) => device.set(codeOf(device, channel, place), value)),
  );
  const login = device.code('WIFI_WEBINTERFACEADMIN');
  if (login < 0) return;

  const isKnown = ({ headers }: WebRequest) =>
    headers.authorization === `Basic ${Buffer.from(`admin:${device.get(login)}`, 'latin1').toString('base64')}`;
  for (let channel = 0; channel < device.count('DYNAMICNOMINALVALUE1_SOURCETYPE'); channel++)
    device.serve(`dnv.${channel}`, (request) => (isKnown(request) ? (files.get(channel) ?? '0') : 401));
  device.serve('dnvupload', (request) => {
    if (!isKnown(request)) return 401;
    const { channel, method } = request.headers;
    if (method === 'delete') return files.delete(Number(channel)) ? '1' : '0';
    const file = uploaded(request);
    if (file) files.set(Number(channel), file);
    return file ? '1' : '0';
  });
};

/** What a sensor is regulated to now: its own setting, or what its channel delivers. */
export function presentNominalValue(device: DeviceState, sensor: number): number {
  const value = (parameter: Parameter, index: number) => Number(device.get(device.code(parameter, index)));
  const [own, props] = [value('SENSORPARA1_DESVALUE', sensor), value('SENSORPARA1_PROPS', sensor)];
  if (!(props & USES_CHANNEL)) return own;
  const channel = (props >> 9) & 7;
  const setting = (place: Place) => Number(device.get(codeOf(device, channel, place)));
  const source = setting(Place.Source);
  const followed =
    source === Source.Sensor
      ? value('SENSORPARA1_ACTVALUE', setting(Place.Sensor))
      : source === Source.File
        ? planned(device, filesOf.get(device)?.get(channel), (setting(Place.Props) & 1) > 0)
        : undefined;
  return followed === undefined ? own : followed + setting(Place.Offset);
}

/** Newer controllers have the channels in another block. */
function codeOf(device: DeviceState, channel: number, place: Place): number {
  const newer = device.code('DYNAMICNOMINALVALUE1_SOURCETYPE_724', channel);
  return (newer < 0 ? device.code('DYNAMICNOMINALVALUE1_SOURCETYPE', channel) : newer) + place;
}

/** By the last record that has begun; a plan that holds for every year begins with its last one. */
function planned(device: DeviceState, file: Buffer | undefined, ignoresYear: boolean): number | undefined {
  const count = Math.floor(((file?.length ?? 0) - HEADER) / RECORD);
  if (!file || count < 1) return undefined;
  const begin = (days: number, minutes: number) => {
    const date = new Date(EPOCH + days * DAY);
    const day = ignoresYear ? date.getUTCMonth() * 31 + date.getUTCDate() : days;
    return day * 24 * 60 + minutes;
  };
  const now = begin(Number(device.get(device.code('DATE'))), Number(device.get(device.code('TIME'))));
  const records = Array.from({ length: count }, (_, i) => {
    const at = HEADER + i * RECORD;
    return { begin: begin(file.readUInt16LE(at), file.readUInt16LE(at + 2)), value: file.readInt16LE(at + 4) };
  }).sort((one, other) => one.begin - other.begin);
  return (records.findLast(({ begin }) => begin <= now) ?? (ignoresYear ? records.at(-1) : undefined))?.value;
}

function planFile(): Buffer {
  const file = Buffer.alloc(HEADER + PLAN.length * RECORD);
  file.writeUInt8(SensorType.PH);
  PLAN.forEach(([date, value], i) => {
    file.writeUInt16LE((date.getTime() - EPOCH) / DAY, HEADER + i * RECORD);
    file.writeInt16LE(value, HEADER + i * RECORD + 4);
  });
  return file;
}

/** The only part of a multipart form. */
function uploaded({ headers, body }: WebRequest): Buffer | undefined {
  const [, boundary] = /boundary=(\S+)/.exec(headers['content-type'] ?? '') ?? [];
  const start = body.indexOf('\r\n\r\n') + 4;
  const end = body.indexOf(`\r\n--${boundary}`, start);
  return boundary && start > 3 && end >= start ? body.subarray(start, end) : undefined;
}
