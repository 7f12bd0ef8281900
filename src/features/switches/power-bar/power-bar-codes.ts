import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { wordOf } from '@core/model/bits';

/** The digital power bars that a controller has been told of, and the commands that program one. */
export interface DigitalPowerbarPara extends Resource {
  DPBAvailable1: boolean;
  DPBAvailable2: boolean;
  /** The first socket's number among the switch channels. */
  DPBNumberingOffset: number | null;
  /** Which of the six sockets are on as long as the controller says nothing. */
  DPBIniState: readonly boolean[];
}

export const EMPTY_POWER_BARS: DigitalPowerbarPara = {
  resourceIndex: 0,
  DPBAvailable1: false,
  DPBAvailable2: false,
  DPBNumberingOffset: 1,
  DPBIniState: [false, false, false, false, false, false],
};

/** One bit for each power bar. */
export const AVAILABLE: Table<DigitalPowerbarPara> = {
  empty: EMPTY_POWER_BARS,
  rows: [
    {
      code: 'DIGITALPOWERBARAVAILABLE',
      ...packed<DigitalPowerbarPara>({ DPBAvailable1: 0, DPBAvailable2: 1 }, 'cleared'),
    },
  ],
};

/** The controller passes these on to the power bar and can't tell them. */
export const COMMANDS: Table<DigitalPowerbarPara> = {
  empty: EMPTY_POWER_BARS,
  rows: [
    { code: 'SETDIGPBNUMBERING', field: 'DPBNumberingOffset' },
    {
      code: 'SETDIGPBINISTATE',
      fields: ['DPBIniState'],
      read: () => ({}),
      write: ({ DPBIniState }) => wordOf(DPBIniState.flatMap((isOn, socket) => (isOn ? [socket] : []))),
    },
  ],
};
