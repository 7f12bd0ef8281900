import { computed, Injectable } from '@angular/core';
import { schema, validate } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { DeviceResources } from '@app/feature/device-resources';
import { shownIf, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { CHANNELS, DynamicNominalValueSourceType as SOURCE, type DynamicNominalValueParas } from './channel-codes';
import { valueType, valueUnit } from './value-type';

/** The channel that a page edits; its file has an editor of its own. */
@Injectable()
export class ChannelEditor extends DeviceRecordEditor<DynamicNominalValueParas> {
  private readonly sensorLimits = getValidationParas(this.device).sensor;

  /** In whose unit offset and records are told, and what holds for it. */
  readonly type = computed(() => valueType(this.copy().SensorType));
  readonly unit = computed(() => valueUnit(this.type()));
  readonly limits = computed(() => this.sensorLimits[this.type()]!);
  readonly followsFile = computed(() => this.copy().SourceType === SOURCE.DNV_SOURCETYPE_FILE);

  readonly form = this.formFor(
    schema<DynamicNominalValueParas>((row) => {
      within(row.Offset, () => {
        const { measureRangeMax: max, desiredStep: step } = this.limits();
        return { min: -max, max, step };
      });
      // The device holds 0 for what nobody has chosen yet: the channel would follow nothing.
      for (const choice of [row.SensorInMXBGroup, row.SensorType])
        validate(choice, ({ value, valueOf }) =>
          value() || !valueOf(row.SourceType) ? undefined : { kind: 'required' },
        );
      shownIf(row, ({ SourceType }) => SourceType === SOURCE.DNV_SOURCETYPE_FILE, [row.IgnoreYear]);
      shownIf(row, ({ SourceType }) => SourceType === SOURCE.DNV_SOURCETYPE_SENSORVALUE, [
        row.SensorInMXBGroup,
        row.SensorIndex,
      ]);
    }),
  );

  constructor() {
    super((device) => new DeviceResources(device, CHANNELS));
  }
}
