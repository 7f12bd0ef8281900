import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { NumberRow, RowGroup, SettingsForm, TextRow, ToggleRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { GuidedTour } from '@app/widgets/guided-tour';
import { PageHeader } from '@app/widgets/page-header';
import { EMailEditor } from '../email-editor';
import { type EmailSettingsPara, EMPTY_EMAIL } from '../email-model';
import { emailTour } from '../email-tour';
import { canSendTestEMail, sendTestEMail } from '../email.provider';
import { NotificationRows } from '../notification-rows';
import { AddEditEmailNotificationModal } from '../pages';

/** Shown during the tour where there is no e-mail yet. */
const EXAMPLE: EmailSettingsPara = {
  ...EMPTY_EMAIL,
  resourceIndex: 100,
  recipient: 'anna@example.com',
  subject: 'Test Mail',
};

/** The e-mails that a controller sends by itself, and the account that it sends them with. */
@Component({
  selector: 'app-email-notification',
  imports: [
    IonButton,
    IonButtons,
    IonIcon,
    NotificationRows,
    NumberRow,
    PageHeader,
    RowGroup,
    SettingsForm,
    TextRow,
    ToggleRow,
    TranslatePipe,
  ],
  providers: [EMailEditor],
  templateUrl: './email-notification.html',
  styleUrl: './email-notification.css',
})
export class EmailNotificationPage {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly guide = inject(GuidedTour);
  private readonly tasks = inject(DeviceTasks);
  protected readonly editor = inject(EMailEditor);

  private readonly showsExample = signal(false);
  protected readonly canTest = canSendTestEMail(this.device);
  protected readonly emails = computed(() => {
    const emails = this.editor.emails();
    return !emails.length && this.showsExample() ? [EXAMPLE] : emails;
  });

  ionViewWillEnter(): void {
    this.editor.open();
  }

  /** Adds one where the place is free. */
  protected async editNotification(data: EmailSettingsPara): Promise<void> {
    const email = await this.modals.open(AddEditEmailNotificationModal, { data });
    if (email) this.editor.put(email);
  }

  protected sendTestMail(email: EmailSettingsPara): void {
    const texts = {
      question: 'EMAIL_NOTIFICATION.CONFIRM_TEST_MAIL.MESSAGE',
      done: 'EMAIL_NOTIFICATION.CONFIRM_TEST_MAIL.MESSAGE_SENT',
      failed: 'EMAIL_NOTIFICATION.TEST_FAILED.MESSAGE',
    };
    sendTestEMail(this.device, email).pipe(this.tasks.acting(texts)).subscribe();
  }

  protected async startTour(): Promise<void> {
    this.showsExample.set(true);
    await this.guide.start(emailTour(() => this.modals.open(AddEditEmailNotificationModal)));
    this.showsExample.set(false);
  }
}
