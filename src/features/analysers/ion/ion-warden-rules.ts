import { schema } from '@angular/forms/signals';
import { editableIf, type Limits, shownIf, within } from '@app/forms';
import type { Parameter } from '@core/model/codes/parameter';
import { PARAMETER_LIMITS } from '@core/model/codes/parameter-limits';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { analyserRules } from '../analyser-rules';
import { knowsEachSensor } from './ion-warden-codes';
import { type IonWardenPara, scaleOf, SLOTS } from './ion-warden-model';

function limitsOfCode(parameter: Parameter): Limits {
  const { Min: min = 0, Max: max = 65535 } = PARAMETER_LIMITS[parameter] ?? {};
  return { min, max };
}

/** Which settings are shown, editable and valid. */
export const settingsRules = (device: QuarvDevice) =>
  schema<IonWardenPara>((row) => {
    analyserRules(row, device, {
      measurementsPerDay: limitsOfCode('IONW_MEASUREMENTSPERDAY'),
      tubeVolume: limitsOfCode('IONW_PROBETUBEVOLUME'),
    });
    shownIf(row, () => hasPrecisionSwitch(device), [row.highPrecisionMode]);
    editableIf(row, ({ enabled }) => enabled, [
      row.pumpChannelReferenceA,
      row.pumpChannelReferenceB,
      row.highPrecisionMode,
    ]);
  });

/** Later firmware always measures precisely. */
export const hasPrecisionSwitch = (device: QuarvDevice): boolean =>
  supports(device, 'ionWarden', 'lowPrecisionModeSupportMaxFirmware');

/**
 * The same for the ions. While the analyser is about to be off, nobody can reach them, and so they refuse nothing. It can be
 * switched on whatever they hold: those of a new one are outside of all limits.
 */
export const controlRules = (device: QuarvDevice, analyser: () => IonWardenPara) =>
  schema<IonWardenPara>((row) => {
    for (const slot of SLOTS) {
      const type = (analyser: IonWardenPara) => analyser[`sensorType${slot}`];
      const scale = () => scaleOf(type(analyser()), device);
      const span = () => scale().max - scale().min;
      const [active, nominal, lower, upper, offset, doubleCheck] = [
        row[`sensorActive${slot}`],
        row[`nominalValue${slot}`],
        row[`alarmLowerThreshold${slot}`],
        row[`alarmUpperThreshold${slot}`],
        row[`offset${slot}`],
        row[`doubleCheck${slot}`],
      ];
      within(nominal, () => limitsOfCode('IONW_SENSOR1_NOMINALVALUE'));
      within(lower, scale);
      within(upper, scale);
      within(offset, () => ({ min: -span(), max: span() }));
      within(doubleCheck, () => ({ min: 0, max: 255 }));
      const flags = [active, row[`alarmEnabled${slot}`], row[`alarmControlOff${slot}`]];
      const rows = [...flags, nominal, lower, upper, offset, doubleCheck];
      shownIf(row, () => knowsEachSensor(device), [active]);
      shownIf(row, (analyser) => type(analyser) > 0, rows);
      editableIf(row, () => analyser().enabled, rows);
    }
  });
