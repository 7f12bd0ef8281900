import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import { getDeviceDependentDefs } from '@core/model/codes/lookups';
import { Family, isLuminaire } from '@core/model/family';
import { type LightMix, projectOfLuminaire } from '@core/model/light-mix-project';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { DeviceState, Feature, Parameter } from '../device-types';
import { lightInScene, lightLeft } from './light-effects';
import { lightInMaintenance } from './maintenances';

/** Minutes after midnight, and percent. */
type Slot = readonly [time: number, percent: number];

interface Channel {
  readonly props: number;
  readonly slots?: readonly Slot[];
  readonly name?: string;
  readonly color?: number;
  /** Its light source in the high byte, and what changes its light. */
  readonly mask?: number;
  /** Lumens, or hundredths of a watt. */
  readonly power?: number;
}

const HOUR = 60;
const DAY = 24 * HOUR;
const MOST_CHANNELS = 20;
/** Where the channels' names begin among the descriptions. */
const FIRST_NAME = 32;
const [BLUE, WHITE, VIOLET, GREEN] = [0x237d, 0xf7df, 0x5034, 0x0669];

const DIMMABLE = 8;
const IN_GROUP = 512;
const WATTS = 0x8000;

const at = (hour: number, percent: number): Slot => [hour * HOUR, percent];

const DAYLIGHT = [at(8, 0), at(9, 40), at(12, 80), at(16, 80), at(19, 30), at(20, 0)];
const GROUP = [at(9, 10), at(13, 90), at(21, 0)];

/** Rain, clouds and thunderstorms darken it; it names no light source. */
const FOLLOWS_WEATHER = 0xff07;

/** Days of every kind; the other channels are dark. Those of the group have light sources that the app knows. */
const CHANNELS: readonly Channel[] = [
  { props: 104, slots: DAYLIGHT, name: 'Blue', color: BLUE, mask: FOLLOWS_WEATHER },
  {
    props: 392,
    slots: Array.from({ length: 24 }, (_, i) => at(8 + i / 2, Math.round(70 * Math.sin((i / 23) * Math.PI)))),
    name: 'White',
    color: WHITE,
    mask: FOLLOWS_WEATHER,
  },
  { props: 72, slots: [at(4, 5), at(7, 0), at(20, 0), at(22, 5)], name: 'Moon', color: BLUE, mask: 19208 },
  { props: 64, slots: [at(12, 100), at(13, 0), at(20, 100), at(6, 0)], name: 'Refugium', color: GREEN },
  { props: 9, name: 'Blue, left', color: BLUE },
  { props: 568, slots: GROUP, name: 'Violet', color: VIOLET, mask: 19 << 8, power: 1400 },
  { props: 568, slots: GROUP, name: 'Cold white', color: WHITE, mask: 13 << 8, power: WATTS | 492 },
  { props: 48, slots: [at(7, 100), at(9, 0), at(18, 100)], color: GREEN },
];
const DARK: Channel = { props: 8 };

/** Lamps that follow their day by the device's clock, or the hand of whoever tries them. */
export const illumination: Feature = (device) => {
  const places = device.count('ILLUMINATION1_ACTPERCENT');
  if (!places) return;
  // A controller has room for more than it was sold with, a small one in a second bank.
  const most = isLuminaire(device) ? places : MOST_CHANNELS;
  device.set(device.code('GETILLUMINATIONCOUNT'), most);
  const count = () => Number(device.get(device.code('GETILLUMINATIONCOUNT')) ?? places);
  const lamps = [...Array(Math.max(places, most)).keys()];
  for (const index of lamps) install(device, index);
  device.set(device.code('MOON_LIGHTCOLOR'), 0x7fff);

  // Both modes last until the device is told another one.
  const isManual = device.shared.onMode(PRODUCT_IDS.OPMODE_MANUILLUMINATION, Infinity, () => undefined);
  const isTested = device.shared.onMode(PRODUCT_IDS.OPMODE_LIGHTSCENETEST, Infinity, () => undefined);
  const manual = device.code('ILLUMINATIONALL_ACTPROMILLE');
  device.set(manual, new Uint8Array());
  const levelOf = (index: number) => {
    const [low = 0, high = 0] = (device.get(manual) as Uint8Array).slice(2 * index);
    return (low + 256 * high) / 10;
  };
  const now = () => Number(device.get(device.code(isTested() ? 'LIGHTSCENETESTTIME' : 'TIME')));
  const percentOf = (index: number) =>
    isManual()
      ? levelOf(index)
      : (lightInMaintenance(device, index) ??
        lightInScene(device, index) ??
        percentAt(device, index, now()) * lightLeft(device, index));

  const scale = isLuminaire(device) ? 10 : 1;
  for (const index of lamps)
    device.define(device.code('ILLUMINATION1_ACTPERCENT', index), () => Math.round(scale * percentOf(index)));
  const all = () => new Uint8Array(lamps.slice(0, count()).map((index) => Math.round(percentOf(index))));
  device.define(device.code('ILLUMINATIONALL_ACTPERCENT'), all);

  let seconds = 0;
  device.everySecond(() => {
    if (++seconds % 60) return;
    for (const index of lamps.filter((index) => percentOf(index) > 0)) {
      const hours = device.code('ILLUMINATION1_OHM', index);
      device.set(hours, Number(device.get(hours)) + 1);
    }
  });
};

/** On each day of the week another channel runs. */
export const variableIllumination: Feature = (device) => {
  device.set(device.code('GETVARIABLEILLUMINATIONCOUNT'), device.count('VARIABLEILLUMINATION1_L'));
  device.set(device.code('VARIABLEILLUMINATION1_L'), 0x3210);
  device.set(device.code('VARIABLEILLUMINATION1_H'), 0x0654);
};

export const isLit = (device: DeviceState, index: number): boolean =>
  Number(device.get(device.code('ILLUMINATION1_ACTPERCENT', index))) > 0;

const slotsCount = ({ family }: DeviceState) =>
  getDeviceDependentDefs(family, GENERIC_DEFS.CODE_GENERIC_ILLUMINATIONPOINTSCOUNT);

/** In which brightness travels. */
const scaleOf = (device: DeviceState) => (device.family === Family.MedrixMini || isLuminaire(device) ? 10 : 1);

function install(device: DeviceState, index: number): void {
  const isOwn = isLuminaire(device);
  const channel = isOwn ? ownChannel(device, index) : (CHANNELS[index] ?? DARK);
  const { props, slots = [], name = '', color = 0, mask = 255 << 8, power = 1200 } = channel;
  const set = (parameter: Parameter, value: number, offset = 0) => {
    const code = device.code(parameter, index);
    if (code >= 0) device.set(code + offset, value);
  };
  const fitting = slots.slice(0, slotsCount(device));
  set('ILLUMINATION1_PROPS', (props & ~(31 << 4)) | (fitting.length << 4));
  fitting.forEach(([time, percent], slot) => {
    set('ILLUMINATION1_TIME1', time, 2 * slot);
    // Switched channels have the same number on all devices.
    set('ILLUMINATION1_BRIGHTNESS1', props & DIMMABLE ? percent * scaleOf(device) : percent, 2 * slot);
  });
  set('ILLUMINATION1_SIMULATIONMASK_LIGHTSOURCEID', isOwn ? 7 : mask);
  set('ILLUMINATION1_RADIATIONPOWER', power);
  set('ILLUMINATION1_LIGHTSOURCEID', mask >> 8);
  set('ILLUMINATION1_COLOR', color);
  set('ILLUMINATIONCOLOR1', color);
  const firstName = device.code('DESCRIPTIONS_START');
  if (firstName >= 0 && name) device.set(firstName + FIRST_NAME + index, name);
}

/** The LEDs of a luminaire belong together, and begin with the day that it was made for. */
function ownChannel(device: DeviceState, index: number): Channel {
  const project = projectOfLuminaire(Number(device.get(device.code('PRODUCTID'))));
  const source = project?.LightSources.find(({ AssignedIlluminationChannel: channel }) => channel === index);
  if (!project || !source) return DARK;
  const { LightSourceID, BrightnessDefinitionIsWatt, MaxBrightnessLumen, MaxBrightnessWatt } = source;
  const brightnessOf = (mix: LightMix) =>
    mix.LightSourceBrightnesses.find((one) => one.LightSourceID === LightSourceID)?.Brightness ?? 0;
  return {
    props: IN_GROUP | DIMMABLE,
    slots: project.LightMixes.map((mix) => [mix.Time, Math.round(brightnessOf(mix) * mix.MasterBrightness)]),
    mask: LightSourceID << 8,
    power: BrightnessDefinitionIsWatt ? WATTS | Math.round(100 * MaxBrightnessWatt) : Math.round(MaxBrightnessLumen),
  };
}

/**
 * Straight between the points of a day, and across midnight; a period without an end lasts until the first one begins. Channels that
 * copy each other have no day.
 */
function percentAt(device: DeviceState, index: number, now: number, passed: readonly number[] = []): number {
  const get = (parameter: Parameter, offset = 0) => Number(device.get(device.code(parameter, index) + offset));
  const props = get('ILLUMINATION1_PROPS');
  if (props & 1) {
    const source = get('ILLUMINATION1_BRIGHTNESS1', 2 * (slotsCount(device) - 1));
    return source === index || passed.includes(source) ? 0 : percentAt(device, source, now, [...passed, index]);
  }
  const slots = Array.from({ length: (props >> 4) & 31 }, (_, slot) => ({
    time: get('ILLUMINATION1_TIME1', 2 * slot),
    percent: get('ILLUMINATION1_BRIGHTNESS1', 2 * slot) / scaleOf(device),
  }));
  const until = (from: number, to: number) => (to - from + DAY) % DAY;
  // The last one that has passed, and the next one.
  const order = [...slots.keys()].sort((a, b) => until(slots[a]!.time, now) - until(slots[b]!.time, now));
  const [before, after] = [slots[order[0]!], slots[order.at(-1)!]];
  if (!before || !after) return 0;
  if (!(props & DIMMABLE) && !isLuminaire(device)) return order[0]! % 2 ? 0 : 100;
  const length = until(before.time, after.time) || DAY;
  return before.percent + ((after.percent - before.percent) * until(before.time, now)) / length;
}
