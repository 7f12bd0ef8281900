import type { Resource } from '@app/feature/bound-rows';
import { byteList } from '@app/feature/byte-list';
import type { CodeRow } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

export interface PwmPara extends Resource {
  /** 0: standard, 1: so fast that a camera sees no stripes; null where it can't be chosen. */
  readonly PWMMode: number | null;
}

/** How a luminaire uses its power and cools itself. What it lacks is null. */
export interface LirraKQEnergyOptionsPara extends PwmPara, Readonly<Record<`factor${number}`, number | null>> {
  readonly outputMode: number | null;
  /** Percent. */
  readonly maxOutputPower: number | null;
  /** °C. */
  readonly maxHeatsinkTemp: number | null;
  /** Percent. */
  readonly maxFanSpeed: number | null;
  /** 0: these settings hold for this luminaire, 1: for all that follow it. */
  readonly PropsLocalGlobal: number | null;
  readonly tempDepLightRed: boolean | null;
  readonly actHeatsinkTemp: number | null;
  readonly actFanSpeed: number | null;
}

const isKQ7 = ({ family }: QuarvDevice): boolean => family === Family.KQ7;
const hasShortRange = (device: QuarvDevice): boolean => supports(device, 'energyOptions', 'shortPwmRangeMinFirmware');
const hasProps = (device: QuarvDevice): boolean => supports(device, 'energyOptions', 'globalSettingsMinFirmware');

/** From this range on it is the standard one. */
const STANDARD = 40_000;

/** The range of the LEDs' dimming, which each firmware wants written in its own way. */
const pwm = (standard: number, photo: number, when: (device: QuarvDevice) => boolean): CodeRow<PwmPara> => ({
  code: 'PWMRANGELEDS',
  when: (device) => isKQ7(device) && when(device),
  fields: ['PWMMode'],
  read: ({ data = 0 }) => ({ PWMMode: (data & 0xffff) >= STANDARD ? 0 : 1 }),
  write: ({ PWMMode }) => (PWMMode ? photo : standard),
});

const PWM = [pwm(STANDARD, 255, hasShortRange), pwm(65_535, 127, (device) => !hasShortRange(device))];

/** For the board, which shows what other phones choose. */
export const PWM_MODE: Table<PwmPara> = {
  empty: { resourceIndex: 0, PWMMode: null },
  rows: PWM.map((row) => ({ ...row, overview: true, isDoubtful: () => true })),
};

/** A luminaire that is off waits for its new limits, and one that goes off does so first. */
const outputMode = (off: number, when: (device: QuarvDevice) => boolean): CodeRow<LirraKQEnergyOptionsPara> => ({
  code: 'OUTPUTMODE',
  when,
  field: 'outputMode',
  meanwhile: (_, next) => (next.outputMode === off ? { outputMode: off } : {}),
});

const MOST_CHANNELS = 9;

export const ENERGY_OPTIONS: Table<LirraKQEnergyOptionsPara> = {
  together: [['outputMode', 'maxOutputPower']],
  empty: {
    resourceIndex: 0,
    outputMode: null,
    maxOutputPower: null,
    maxHeatsinkTemp: null,
    maxFanSpeed: null,
    PWMMode: null,
    PropsLocalGlobal: null,
    tempDepLightRed: null,
    actHeatsinkTemp: null,
    actFanSpeed: null,
  },
  rows: [
    outputMode(2, isKQ7),
    outputMode(1, (device) => !isKQ7(device)),
    { code: 'MAXOUTPUTPOWER', field: 'maxOutputPower' },
    { code: 'MAXHEATSINKTEMP', field: 'maxHeatsinkTemp' },
    { code: 'MAXFANSPEED', field: 'maxFanSpeed' },
    {
      code: 'POWERBALANCINGFACTOR0',
      ...byteList(Array.from({ length: MOST_CHANNELS }, (_, i): `factor${number}` => `factor${i}`)),
    },
    ...PWM,
    {
      code: 'ENERGYOPTIONSPROPERTIES',
      when: (device) => isKQ7(device) && hasProps(device),
      ...packed<LirraKQEnergyOptionsPara>({ PropsLocalGlobal: [0, 1] }, 'cleared'),
    },
    {
      code: 'ENERGYOPTIONSPROPERTIES',
      when: (device) => !isKQ7(device),
      ...packed<LirraKQEnergyOptionsPara>({ PropsLocalGlobal: [0, 1], tempDepLightRed: 1 }),
    },
    { code: 'ACTHEATSINKTEMP', overview: true, live: true, field: 'actHeatsinkTemp', decimals: () => 1 },
    { code: 'ACTFANSPEED', overview: true, live: true, field: 'actFanSpeed' },
  ],
};
