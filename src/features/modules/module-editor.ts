import { inject } from '@angular/core';
import { schema } from '@angular/forms/signals';
import type { Resource } from '@app/feature/bound-rows';
import type { Resources } from '@app/feature/device-resources';
import { ModalRecordEditor } from '@app/feature/modal-record-editor';
import { Alerts } from '@app/services/alerts';

/** What can be set in a module. All of it is chosen, so that every choice is right. */
export class ModuleEditor<R extends Resource> extends ModalRecordEditor<R> {
  private readonly alerts = inject(Alerts);
  readonly form = this.formFor(schema(() => undefined));

  constructor(resources: Resources<R>, slot: number) {
    super(() => resources);
    this.open(slot);
  }

  protected override saved(): void {
    super.saved();
    void this.alerts.tell('SYSTEM.MODULES.CONFIG.ALERT_CHANGES_SAVED.MESSAGE');
  }
}
