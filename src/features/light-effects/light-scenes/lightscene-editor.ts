/*
 * Sets up the form for one light scene: the base class gets the scenes of the device through
 * lightscenesOf, and the schema here holds description, duration and each channel's percentage to
 * the limits of that device.
 */
import { Injectable } from '@angular/core';
import { max, min, schema, type SchemaPath } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { deviceText, limitsOf, wholeNumber, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { type LightscenePara, percentFields } from './lightscene-codes';
import { lightscenesOf } from './lightscene.provider';

@Injectable()
export class LightsceneEditor extends DeviceRecordEditor<LightscenePara> {
  /**
   * Field initializers run once super() has returned, so the inherited device is there by now. The
   * schema of the form reads channels and limits, so both stay above it.
   */
  readonly channels = percentFields(this.device);
  readonly limits = getValidationParas(this.device).lightscene;

  readonly form = this.formFor(
    schema((row) => {
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      within(row.duration, () => limitsOf(this.limits, 'duration'));
      wholeNumber(row.duration);
      for (const channel of this.channels) {
        // Without a number it isn't part of the scene.
        const percent = row[channel] as SchemaPath<number | null>;
        min(percent, this.limits.brightnessMin);
        max(percent, this.limits.brightnessMax);
      }
    }),
  );

  constructor() {
    super(lightscenesOf);
  }

  /** Makes all channels dark in the scene, or takes them out of it. */
  setAll(percent: 0 | null): void {
    // With three channels and 0 this is { percent0: 0, percent1: 0, percent2: 0 }, handed over as
    // one edit without description or duration.
    this.editFields(Object.fromEntries(this.channels.map((channel) => [channel, percent])));
  }
}
