/*
 * Builds the forms for dosers, both for those on the bus and for the connected device itself. Both
 * ways describe the doser by a `Kind` and share `pumpNumbers` for the rows. They differ in the
 * table of codes and in where the highest pump number comes from: on the bus it depends on the
 * firmware of the doser, for the connected device it is the pump count in its limits.
 */
import { limitsOf } from '@app/forms';
import { RODER2_CODES } from '@core/model/codes/roder2-codes';
import { Family } from '@core/model/family';
import { getValidationParas, type ValidationParas } from '@core/model/limits/validation-paras';
import { MXBDefs } from '@core/model/mxb-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import {
  hasFourPumps,
  type MXBDodevConfigPara,
  PUMP_HEADS,
  pumpConfigTable,
} from '@features/dosing/pump-config.provider';
import { type ConfigForm, configForm, type ConfigGroup, type FormMaker, special, standard } from './config-form';

const { MXB_DOS_STARTNUMBERDOSINGPUMPS, MXB_DOS_USEDPUMPSCOUNT } = MXBDefs.MXBCodes;

/** What can be set in a doser beside the number of its first pump. */
interface Kind {
  /** How many of its pumps are in use; the others always have two. */
  readonly hasPumpCount: boolean;
  /** Whether its pump heads were replaced by those of the next generation. */
  readonly hasPumpHeads: boolean;
}

/** Which numbers the pumps have among those of the controller. */
function pumpNumbers(kind: Kind, { mxb }: ValidationParas, highestNumber: number): ConfigGroup<MXBDodevConfigPara>[] {
  // The highest first number leaves room for the pumps that follow. With 16 as the highest number
  // and 4 pumps it is 16 - 4 + 1 = 13, for pumps 13 to 16. While the pump count is null, the
  // greatest count is assumed, which gives the tightest limit.
  const { startPumpIndexMin: min, pumpCountMax } = mxb.Dosingpumps;
  return [
    {
      rows: [
        {
          ...{ field: 'pumpCount', label: 'SYSTEM.MXB.CONFIG.PUMP_COUNT', isFixed: !kind.hasPumpCount },
          limits: () => limitsOf(mxb.Dosingpumps, 'pumpCount'),
        },
        {
          ...{ field: 'startPumpIndex', label: 'SYSTEM.MXB.CONFIG.STARTINDEX' },
          // The last one must have a number too.
          limits: ({ pumpCount }) => ({ min, max: highestNumber - (pumpCount ?? pumpCountMax) + 1 }),
        },
        ...(kind.hasPumpHeads
          ? [
              {
                as: 'toggle',
                field: 'zuzud3PumpHeadsUpgradePresent',
                label: 'SYSTEM.MXB.CONFIG.USEDSTEPPERTYPE',
              } as const,
            ]
          : []),
      ],
    },
  ];
}

const doserOnBus =
  (kind: Kind): FormMaker =>
  (paras, { Firmwareversion = 0 }) => {
    // A doser that hasn't told its firmware counts as version 0, and so as older than any positive
    // minimum.
    const { dosingpumpcount32MinFirmware, usedStepperTypeMXBMinFirmware } = paras.mxb.Dosingpumps;
    const highestNumber = Firmwareversion >= dosingpumpcount32MinFirmware ? paras.dosingPump.dosingPumpCount : 16;
    return configForm<MXBDodevConfigPara>({
      table: {
        empty: {
          ...{ resourceIndex: 0, startPumpIndex: null, zuzud3PumpHeadsUpgradePresent: null },
          pumpCount: kind.hasPumpCount ? null : 2,
        },
        rows: [
          { ...standard(MXB_DOS_STARTNUMBERDOSINGPUMPS), field: 'startPumpIndex', as: 'counted' },
          { ...standard(MXB_DOS_USEDPUMPSCOUNT), field: 'pumpCount', when: () => kind.hasPumpCount },
          {
            ...special(RODER2_CODES.CODE_VARAREZUVO2_USEDSTEPPERTYPE),
            // Without this code the field keeps the null from `empty`. The toggle still has its
            // row, but the editor locks rows whose stored value is null.
            when: () => kind.hasPumpHeads && Firmwareversion >= usedStepperTypeMXBMinFirmware,
            ...PUMP_HEADS,
          },
        ],
      },
      groups: pumpNumbers(kind, paras, highestNumber),
    });
  };

/**
 * These differ in their flags alone. Without a pump count the record starts with a fixed 2, so the
 * limit for the first number still works.
 */
export const doser2 = doserOnBus({ hasPumpCount: true, hasPumpHeads: true });
export const doser3 = doserOnBus({ hasPumpCount: true, hasPumpHeads: false });
export const doserDuda = doserOnBus({ hasPumpCount: false, hasPumpHeads: false });

/** The connected doser itself. */
export function ownPumps(device: QuarvDevice): ConfigForm {
  const paras = getValidationParas(device);
  const hasPumpCount = hasFourPumps(device);
  // Four pumps alone aren't enough for the pump head toggle: the family must be Roder2 as well.
  const kind = { hasPumpCount, hasPumpHeads: hasPumpCount && device.family === Family.Roder2 };
  return configForm<MXBDodevConfigPara>({
    table: pumpConfigTable(device),
    groups: pumpNumbers(kind, paras, paras.dosingPump.dosingPumpCount),
  });
}
