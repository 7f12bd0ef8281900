import type { CodeRow } from '@app/feature/code-row';

/** The digital power bars that a controller has been told of, and the commands that program one. */
export interface DigitalPowerbarPara {
  DPBAvailable1: boolean;
  DPBAvailable2: boolean;
  /** The first socket's number among the switch channels. */
  DPBNumberingOffset: number | null;
  /** Which of the six sockets are on as long as the controller says nothing. */
  DPBIniState: readonly boolean[];
}

export const EMPTY_POWER_BARS: DigitalPowerbarPara = {
  DPBAvailable1: false,
  DPBAvailable2: false,
  DPBNumberingOffset: 1,
  DPBIniState: [false, false, false, false, false, false],
};

const maskOf = (bits: readonly boolean[]): number => bits.reduce((mask, bit, i) => mask | (bit ? 1 << i : 0), 0);

export const AVAILABLE: CodeRow<DigitalPowerbarPara> = {
  code: 'DIGITALPOWERBARAVAILABLE',
  fields: ['DPBAvailable1', 'DPBAvailable2'],
  read: ({ data = 0 }) => ({ DPBAvailable1: (data & 1) !== 0, DPBAvailable2: (data & 2) !== 0 }),
  write: ({ DPBAvailable1, DPBAvailable2 }) => maskOf([DPBAvailable1, DPBAvailable2]),
};

/** The controller passes these on to the power bar and can't tell them. */
export const COMMANDS: readonly CodeRow<DigitalPowerbarPara>[] = [
  { code: 'SETDIGPBNUMBERING', field: 'DPBNumberingOffset' },
  {
    code: 'SETDIGPBINISTATE',
    fields: ['DPBIniState'],
    read: () => ({}),
    write: ({ DPBIniState }) => maskOf(DPBIniState),
  },
];
