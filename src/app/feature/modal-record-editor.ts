import { inject } from '@angular/core';
import { Modals } from '@app/navigation/modals';
import type { Resource } from './bound-rows';
import { DeviceRecordEditor } from './device-record-editor';

/**
 * What hangs on the device, while a modal sets it up. The modal closes with `true` once it is saved, and without a result when the
 * device doesn't tell the record.
 */
export abstract class ModalRecordEditor<R extends Resource> extends DeviceRecordEditor<R> {
  private readonly modals = inject(Modals);

  override writePage(): void {
    const wasSavable = this.savable();
    super.writePage();
    // Changed, and changed back.
    if (wasSavable && !this.changed()) void this.modals.close();
  }

  /** The device may have other sensors, sockets and pumps now. */
  protected override saved(): void {
    this.device.forgetValues();
    // Whoever didn't wait for it may have opened another one.
    if (!this.ended.destroyed) void this.modals.close(true);
  }

  protected override givenUp(): void {
    void this.modals.close();
  }
}
