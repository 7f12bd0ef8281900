import { Component, effect, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { AddRow, EntryRow, SettingsForm, WriteAccess, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { DEVICE } from '@app/services/current-device';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { PageHeader } from '@app/widgets/page-header';
import { AddEditReminderModal } from '../pages';
import { REMINDERS, type ReminderPara } from '../reminder-codes';
import { ReminderEditor, type ReminderRow } from '../reminder-editor';
import { dateOfDays } from '../reminder-text';
import { readToday } from '../reminder.provider';

/** The reminders of a controller. One that is due can be confirmed at once, everything else is saved. */
@Component({
  selector: 'app-reminder',
  imports: [
    AddRow,
    EntryRow,
    IonButton,
    IonIcon,
    LocaleDateFormatPipe,
    PageHeader,
    SettingsForm,
    TranslatePipe,
    WritePermissionRequired,
  ],
  providers: [ReminderEditor],
  templateUrl: './reminder.html',
})
export class ReminderPage {
  /** The reminder to confirm, as an alert leads here. */
  readonly confirm = input<number>();

  private readonly device = inject(DEVICE);
  private readonly alerts = inject(Alerts);
  private readonly modals = inject(Modals);
  private readonly tasks = inject(DeviceTasks);
  private readonly translate = inject(TranslateService);
  private readonly access = inject(WriteAccess);
  protected readonly editor = inject(ReminderEditor);
  protected readonly dateOfDays = dateOfDays;

  constructor() {
    this.editor.readPage('known');
    effect(() => this.editor.known() && untracked(() => this.checkConfirm()));
  }

  protected nameOf({ copy, stored }: ReminderRow): string {
    return copy().text || `${this.translate.instant('REMINDER.REMINDER')} ${stored.resourceIndex + 1}`;
  }

  protected async confirmReminder(reminder: ReminderRow): Promise<void> {
    const message = this.translate.instant('REMINDER.CONFIRM_CONFIRM.MESSAGE');
    const { role } = await this.alerts.question({ header: this.nameOf(reminder), message }).answer;
    if (role !== 'yes') return;
    const confirmed = this.editor.confirmReminder(reminder);
    confirmed.pipe(this.tasks.acting({ loading: 'REMINDER.LOADING_CONFIRM' })).subscribe();
  }

  protected addReminder(): void {
    const place = this.editor.free();
    if (place) this.open(place, { ...REMINDERS.empty, resourceIndex: place.stored.resourceIndex });
  }

  protected editReminder(reminder: ReminderRow): void {
    this.open(reminder, reminder.copy());
  }

  /** The days count from the device's date as it is by now, which the page may have seen change. */
  private open(row: ReminderRow, reminder: ReminderPara): void {
    readToday(this.device)
      .pipe(this.tasks.reading())
      .subscribe(async (today) => {
        const changes = await this.modals.open(AddEditReminderModal, { reminder, today });
        if (changes) row.edit(changes);
      });
  }

  /** One that was deleted meanwhile doesn't come back. */
  private checkConfirm(): void {
    const reminder = this.editor.reminders().find(({ stored }) => stored.resourceIndex === this.confirm());
    if (reminder && this.access.granted()) void this.confirmReminder(reminder);
  }
}
