import { inject, Injectable, signal } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { forkJoin, map, type Observable } from 'rxjs';
import type { Age } from '@app/feature/device-resources';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { limitsOf, within } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { getInterfaceFunctions } from './interface-functions';
import type { OneToTenVInterfacePara } from './one-to-ten-v-codes';
import { oneToTenVInterfacesOf } from './one-to-ten-v.provider';

/** The 1-10V interface that a page edits. */
@Injectable()
export class OneToTenVInterfaceEditor extends DeviceRecordEditor<OneToTenVInterfacePara> {
  private readonly device = inject(DEVICE);
  private readonly limits = getValidationParas(this.device).oneToTenVInterfaces;

  /** What can drive it. */
  readonly functions = signal<readonly SwitchFunction[]>([]);

  readonly form = this.formFor(
    schema<OneToTenVInterfacePara>((row) => {
      within(row.UMin, () => limitsOf(this.limits, 'UMin'));
      within(row.UMax, () => limitsOf(this.limits, 'UMax'));
    }),
  );

  constructor() {
    super(oneToTenVInterfacesOf(inject(DEVICE)));
  }

  protected override read(age: Age): Observable<readonly OneToTenVInterfacePara[]> {
    return forkJoin([super.read(age), getInterfaceFunctions(this.device)]).pipe(
      map(([interfaces, functions]) => {
        this.functions.set(functions);
        return interfaces;
      }),
    );
  }
}
