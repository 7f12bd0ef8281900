// @vitest-environment node

import { describe, expect, it } from 'vitest';
import { CONSTANTS } from '../constants';
import { Family } from '../family';
import { SensorType } from '../sensor-type';
import { checkSystemRequirements, getValidationParas } from './validation-paras';

describe('getValidationParas', () => {
  it('follows the family and its firmware', () => {
    // Picks four limits that differ between families and firmware versions. Without `firmware` the
    // default of 0 applies, so only the family limits that hold from the first version on are
    // merged.
    const dosing = (device: Parameters<typeof getValidationParas>[0], firmware?: number) => {
      const { dosingPumpCount, dosingPumpTimesCount, capacityMin, ratePerDosingAutoMin } = getValidationParas(
        device,
        firmware,
      ).dosingPump;
      return [dosingPumpCount, dosingPumpTimesCount, capacityMin, ratePerDosingAutoMin];
    };
    expect(dosing({ family: Family.Medrix4, firmwareVersion: 715 })).toEqual([16, 8, 0, 0.1]);
    // The device's own 723 goes before the 999 passed beside it; otherwise the higher counts
    // expected from 724 on would appear.
    expect(dosing({ family: Family.Medrix4, firmwareVersion: 723 }, 999)).toEqual([16, 8, 1, 0.1]);
    expect(dosing({ family: Family.Medrix4, firmwareVersion: 724 })).toEqual([32, 24, 1, 0.1]);
    expect(dosing(CONSTANTS.DEVICEMODEL_VARAREZUVO2)).toEqual([16, 8, 0, 0.1]);
    expect(dosing(CONSTANTS.DEVICEMODEL_VARAREZUVO2, 134)).toEqual([16, 8, 1, -3000]);
    expect(dosing(CONSTANTS.DEVICEMODEL_VUDARORUVE3)).toEqual([16, 12, 1, -3000]);
    // A number that belongs to no model is to get the same limits as no device at all.
    expect(dosing(99)).toEqual(dosing(undefined));
  });

  it('gives the first firmware of a feature, also to the families without one of their own', () => {
    const versions = [Family.Medrix4, Family.Medrix3, Family.MedrixMini, Family.KQ8].map((family) => {
      const { feeder, network, mxb, sensor } = getValidationParas({ family });
      // The sensor minima are copied into the limits of each sensor type, so PH stands for the
      // others.
      const { supportCalibrationWizardMinFirmware } = sensor[SensorType.PH]!;
      return [
        feeder.feederMinFirmware,
        network.min_ApiWiFi_Firmware,
        mxb.minFirmware,
        supportCalibrationWizardMinFirmware,
      ];
    });
    // One line per family, in the order above. Undefined means that the table has a version
    // neither for the family nor under `others`.
    expect(versions).toEqual([
      [740, 736, 720, 732],
      [999, undefined, 643, 999],
      [119, undefined, undefined, 999],
      [999, 100, undefined, 999],
    ]);
  });

  it('has limits for the sensors of the controllers and of the analysers', () => {
    const { sensor } = getValidationParas(0);
    expect([SensorType.TEMP, SensorType.CALCIUM].map((type) => sensor[type]?.desiredMax)).toEqual([36, 550]);
    // This type has no row in the table of sensor limits.
    expect(sensor[SensorType.FREE]).toBeUndefined();
    const lowestRedox = (firmwareVersion: number) =>
      getValidationParas({ family: Family.Medrix4, firmwareVersion }).sensor[SensorType.REDOX]?.desiredMin;
    // A family limit counts from its own version on: 741 still has the 0 of the base row, 742
    // already the lower value.
    expect([lowestRedox(741), lowestRedox(742)]).toEqual([0, -900]);
  });
});

it('accepts only devices whose firmware the app can work with', () => {
  const meets = (family: Family, firmwareVersion?: number, wifiFirmwareVersion?: number) =>
    checkSystemRequirements({ family, firmwareVersion, wifiFirmwareVersion });
  // Both versions are exactly the lowest accepted ones; the next two lines each take one of them
  // down by 1.
  expect(meets(Family.Medrix4, 708, 6512)).toBe(true);
  expect(meets(Family.Medrix4, 707, 6512)).toBe(false);
  expect(meets(Family.Medrix4, 708, 6511)).toBe(false);
  expect(meets(Family.Medrix3, 629)).toBe(true);
  // Missing versions count as 0, which passes only because this family demands nothing higher.
  expect(meets(Family.Zuzud3)).toBe(true);
  expect(checkSystemRequirements({ family: Family.Medrix4 }, 708, 6512)).toBe(true);
  expect(checkSystemRequirements(undefined)).toBe(false);
});
