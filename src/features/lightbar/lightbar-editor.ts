/*
 * Edits a lightbar's record in one form whose rules depend on the chosen type, and derives from
 * the same working copy the list of channels to show. Changing the type in the copy thus changes
 * both the fields and the list before anything is saved. The two subclasses differ only in the
 * table of codes they pass on.
 */
import { computed, Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import { editableIf, limitsOf, shownIf, wholeNumber, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { channelsOf } from './lightbar-channels';
import { BUS_LIGHTBAR, CONTROLLER_LIGHTBAR, LIGHTBAR_TYPE, type LirraLightbarPara } from './lightbar-codes';

/** Only these are balanced: the others do it themselves. */
const isBalanced = ({ lirraLightbarType: type }: LirraLightbarPara): boolean =>
  type === null || type === LIGHTBAR_TYPE.LIGHTBAR1AND2;

export abstract class LightbarEditor extends DeviceRecordEditor<LirraLightbarPara> {
  /**
   * Set up once for every type; the conditions inside are what react to a change of type.
   */
  readonly form = this.formFor(
    schema<LirraLightbarPara>((row) => {
      const limits = getValidationParas(this.device).lirraLightbar;
      within(row.maxPowerOutput, () => limitsOf(limits, 'maxOutput'));
      wholeNumber(row.maxPowerOutput);
      // Null, where there is only one kind, isn't `NONE`, so the power stays editable there.
      editableIf(row, ({ lirraLightbarType }) => lirraLightbarType !== LIGHTBAR_TYPE.NONE, [row.maxPowerOutput]);
      // Asks for the ten colours of this type whatever the record says, because only types with
      // these colours are balanced. The rules therefore cover `factor0` to `factor9`.
      for (const { index } of channelsOf(this.device, LIGHTBAR_TYPE.LIGHTBAR1AND2)) {
        const factor = row[`factor${index}`]!;
        within(factor, () => limitsOf(limits, 'pbf'));
        wholeNumber(factor);
        shownIf(row, isBalanced, [factor]);
      }
    }),
  );

  /** They follow the chosen type at once. What the device hasn't told isn't there. */
  readonly channels = computed(() => {
    // A null type gives ten colours, each with a factor. `CORVANE` gives the indices 0 to 6 and 8
    // to 14, without factors. An index whose assignment is missing from the copy is dropped, so
    // the form is asked only for assignments that exist.
    const lightbar = this.copy();
    return channelsOf(this.device, lightbar.lirraLightbarType)
      .filter(({ index }) => `assignment${index}` in lightbar)
      .map(({ index, ...channel }) => ({
        ...channel,
        assignment: this.form[`assignment${index}`]!,
        factor: isBalanced(lightbar) ? this.form[`factor${index}`] : undefined,
      }));
  });

  /**
   * The table comes from the subclass, while the device is handed in by the base class.
   */
  constructor(table: Table<LirraLightbarPara>) {
    super((device) => new DeviceResources(device, table));
  }
}

/**
 * Works on the codes without `MXB`, such as `LIRRALBTYPE`.
 */
@Injectable()
export class ControllerLightbarEditor extends LightbarEditor {
  constructor() {
    super(CONTROLLER_LIGHTBAR);
  }
}

/**
 * Works on the codes with `MXB`, such as `LIRRALBMXBTYPE`, under the same rules.
 */
@Injectable()
export class BusLightbarEditor extends LightbarEditor {
  constructor() {
    super(BUS_LIGHTBAR);
  }
}
