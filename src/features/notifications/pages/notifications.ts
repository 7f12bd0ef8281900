import { Component, inject, Injectable } from '@angular/core';
import { apply, schema } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { editableIf, SettingsForm } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { EventRows, pushEventRules } from '../event-rows';
import { type EventField, eventSourcesOf, type NotificationsPagePara } from '../push-event-model';
import { pushEventsOf } from '../push-event.provider';

@Injectable()
export class PushEventsEditor extends DeviceRecordEditor<NotificationsPagePara> {
  readonly form = this.formFor(
    schema<NotificationsPagePara>((events) => {
      apply(events, pushEventRules);
      // What the device doesn't tell can't be changed.
      for (const field of Object.keys(this.stored) as (EventField | 'repeatTime')[])
        editableIf(events, () => this.stored[field] !== null, [events[field]]);
    }),
  );

  constructor() {
    super(pushEventsOf);
  }
}

/** Chooses the events of which the device lets phones know. */
@Component({
  selector: 'app-notifications',
  imports: [EventRows, PageHeader, SettingsForm, TranslatePipe],
  providers: [PushEventsEditor],
  template: `
    <ion-header [heading]="'NOTIFICATIONS.TITLE.NOTIFICATIONS' | translate" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-event-rows [form]="editor.form" [sources]="sources" />
    </app-settings-form>
  `,
})
export class NotificationsPage extends DetailsPage<NotificationsPagePara> {
  protected readonly editor = inject(PushEventsEditor);
  protected readonly sources = eventSourcesOf(inject(DEVICE));
}
