import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { Reconnection } from '@app/devices/reconnection';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { editableIf } from '@app/forms';
import { SystemPage } from './pages';
import { LINEMON_MODE, type SystemParas } from './system-codes';
import { systemOf } from './system.provider';

@Injectable()
export class SystemEditor extends DeviceRecordEditor<SystemParas> {
  private readonly reconnection = inject(Reconnection);
  private hasMoved = false;

  readonly form = this.formOfTold((row) =>
    editableIf(row, ({ LineMonitorMode }) => LineMonitorMode === LINEMON_MODE.DIGITAL_INPUT, [row.LineMonitorDigInput]),
  );

  constructor() {
    super(systemOf);
  }

  protected override write(record: SystemParas, changes: Partial<SystemParas>): Observable<unknown> {
    this.hasMoved = 'MXBGroup' in changes;
    return super.write(record, changes);
  }

  /** In another group of the bus the controller has other devices: all that is known of them is read anew. */
  protected override saved(): void {
    if (!this.hasMoved) return super.saved();
    void this.reconnection.start(SystemPage);
  }
}
