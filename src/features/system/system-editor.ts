import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { DevicesPage } from '@app/devices/pages';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { editableIf } from '@app/forms';
import { Navigation, Visit } from '@app/navigation/navigation';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { SystemPage } from './pages';
import { LINEMON_MODE, type SystemParas } from './system-codes';
import { systemOf } from './system.provider';

@Injectable()
export class SystemEditor extends DeviceRecordEditor<SystemParas> {
  private readonly navigation = inject(Navigation);
  private readonly currentDevice = inject(CURRENT_DEVICE);
  private hasMoved = false;

  readonly form = this.formOfTold((row) =>
    editableIf(row, ({ LineMonitorMode }) => LineMonitorMode === LINEMON_MODE.DIGITAL_INPUT, [row.LineMonitorDigInput]),
  );

  constructor() {
    super(systemOf(inject(DEVICE)));
  }

  protected override write(record: SystemParas, changes: Partial<SystemParas>): Observable<unknown> {
    this.hasMoved = 'MXBGroup' in changes;
    return super.write(record, changes);
  }

  /** In another group of the bus the controller has other devices: all that is known of them is read anew. */
  protected override saved(): void {
    if (!this.hasMoved) return super.saved();
    const reconnectToDevice = this.currentDevice.managedDevice?.ID;
    void this.navigation.root(DevicesPage, { reconnectToDevice, reconnectToPages: [new Visit(SystemPage)] });
  }
}
