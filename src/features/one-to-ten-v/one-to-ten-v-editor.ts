import { Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { readBeside } from '@app/feature/read-beside';
import { limitsOf, within } from '@app/forms';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { getInterfaceFunctions, interfaceFunctions } from './interface-functions';
import type { OneToTenVInterfacePara } from './one-to-ten-v-codes';
import { oneToTenVInterfacesOf } from './one-to-ten-v.provider';

/** The 1-10V interface that a page edits. */
@Injectable()
export class OneToTenVInterfaceEditor extends DeviceRecordEditor<OneToTenVInterfacePara> {
  private readonly limits = getValidationParas(this.device).oneToTenVInterfaces;

  /** What can drive it; the sensors among that as soon as they are read. */
  readonly functions = readBeside(getInterfaceFunctions(this.device), interfaceFunctions(this.device, []));

  readonly form = this.formFor(
    schema<OneToTenVInterfacePara>((row) => {
      within(row.UMin, () => limitsOf(this.limits, 'UMin'));
      within(row.UMax, () => limitsOf(this.limits, 'UMax'));
    }),
  );

  constructor() {
    super(oneToTenVInterfacesOf);
  }
}
