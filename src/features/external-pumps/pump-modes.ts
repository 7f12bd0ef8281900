import { tidy } from '@app/forms/unit';

/** How a pump runs, as the pump controller holds it: two words of two bytes each, the first of which is the mode. */
export type ModeWords = readonly [number, number];

/** The same for people. What the mode doesn't need, or nobody has set yet, is null. */
export interface VTModeAndData {
  readonly Mode: number;
  readonly Maxspeed: number | null;
  /** Seconds. */
  readonly Pulseperiod: number | null;
  /** Another pump of the pump controller, counted from 1. */
  readonly Masterpump: number | null;
  /** One of the controller's own current pumps, counted from 1. */
  readonly MedrixPumpchannel: number | null;
}

type Data = Exclude<keyof VTModeAndData, 'Mode'>;

interface Mode {
  readonly value: number;
  /** Of its text. */
  readonly name: string;
  readonly data: readonly Data[];
}

const OFF = 9;
const MASTERPUMP: readonly Data[] = ['Maxspeed', 'Masterpump'];

/** In the order in which they are offered. */
export const VT_MODES: readonly Mode[] = [
  { value: 0, name: 'CONSTANTSPEED', data: ['Maxspeed'] },
  { value: 1, name: 'REEFCRESTRANDOM', data: ['Maxspeed'] },
  { value: 2, name: 'LAGOONRANDOM', data: ['Maxspeed'] },
  { value: 3, name: 'SHORTPULSE', data: ['Maxspeed', 'Pulseperiod'] },
  { value: 4, name: 'LONGPULSE', data: ['Maxspeed', 'Pulseperiod'] },
  { value: 5, name: 'FEED', data: [] },
  { value: 7, name: 'TIDALSWELL', data: ['Maxspeed'] },
  { value: 8, name: 'NUTRIENTTRANSPORT', data: ['Maxspeed'] },
  { value: OFF, name: 'OFF', data: [] },
  { value: 10, name: 'SYNCSLAVE', data: MASTERPUMP },
  { value: 11, name: 'ANTISYNCSLAVE', data: MASTERPUMP },
  { value: 12, name: 'BACKSLAVE', data: MASTERPUMP },
  { value: 255, name: 'MEDRIXCONTROLLED', data: ['MedrixPumpchannel'] },
];
export const MEDRIX_CONTROLLED = 255;

/**
 * Seconds of the shortest period, and from one step to the next, by mode. Whether a step of the long pulse is as long as this, only a
 * real pump can tell.
 */
const PERIODS: Readonly<Record<number, { first: number; step: number } | undefined>> = {
  3: { first: 0.25, step: 0.001 },
  4: { first: 2, step: 0.02 },
};

export const modeOf = ([first]: ModeWords): number => first >> 8;

export const isOff = (words: ModeWords): boolean => modeOf(words) === OFF;

export const needs = (mode: number, data: Data): boolean =>
  !!VT_MODES.find(({ value }) => value === mode)?.data.includes(data);

/** A mode of which nothing else is set yet. */
export const plainMode = (mode: number): ModeWords => [mode << 8, 0];

export function readMode(words: ModeWords): VTModeAndData {
  const [Mode, speed, third] = [modeOf(words), words[0] & 255, words[1] >> 8];
  const period = PERIODS[Mode];
  const ifNeeded = (data: Data, value: number) => (needs(Mode, data) ? value : null);
  return {
    Mode,
    Maxspeed: ifNeeded('Maxspeed', speed) || null,
    Pulseperiod: period ? tidy(period.first + period.step * words[1]) : null,
    // Its address, which is 2 for the first pump. 0 and 1 are none.
    Masterpump: ifNeeded('Masterpump', Math.max(0, third - 1)) || null,
    MedrixPumpchannel: ifNeeded('MedrixPumpchannel', third + 1),
  };
}

export function writeMode({ Mode, Maxspeed, Pulseperiod, Masterpump, MedrixPumpchannel }: VTModeAndData): ModeWords {
  const period = PERIODS[Mode];
  const third = Masterpump ? Masterpump + 1 : (MedrixPumpchannel ?? 1) - 1;
  const second = period ? Math.round(((Pulseperiod ?? period.first) - period.first) / period.step) : third << 8;
  return [(Mode << 8) | (Maxspeed ?? 0), second];
}
