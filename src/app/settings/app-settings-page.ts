import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountManagementProvider } from '@app/cloud/account/account-management.provider';
import { type Choice, NO_DEVICE_NEEDED, RowGroup, SelectRow, SettingsForm, ToggleRow } from '@app/forms';
import { SettingsProvider } from '@app/services/settings';
import { PageHeader } from '@app/widgets/page-header';
import { CONSTANTS } from '@core/model/constants';
import { AppSettingsEditor } from './app-settings-editor';
import { LANGUAGES } from './languages';
import { PushSettings } from './push-settings';

/** The longest time that a chart can show when it opens, in days. */
const LONGEST_RANGE = 31;

/** The settings of the app itself, and its cloud account; needs no device. */
@Component({
  selector: 'app-settings-page',
  imports: [
    IonIcon,
    IonItem,
    IonLabel,
    PageHeader,
    PushSettings,
    RowGroup,
    SelectRow,
    SettingsForm,
    ToggleRow,
    TranslatePipe,
  ],
  // Who may not write to the connected device may still set up their own app.
  providers: [AppSettingsEditor, NO_DEVICE_NEEDED],
  templateUrl: './app-settings-page.html',
  styles: `
    .warns {
      margin-inline-end: var(--app-pad);
      color: var(--app-warning);
    }
    .info {
      margin: var(--app-gap) var(--app-pad);
      color: var(--app-soft);
      font-size: var(--app-text-m);
      line-height: 1.4;
    }
  `,
})
export class AppSettingsPage {
  protected readonly editor = inject(AppSettingsEditor);
  private readonly settings = inject(SettingsProvider);
  private readonly days = inject(TranslateService).instant('SHARED.DAY');

  protected readonly form = this.editor.form;
  protected readonly languages = LANGUAGES;
  protected readonly ranges = Array.from({ length: LONGEST_RANGE }, (_, i): Choice<number> => {
    const value = i + 1;
    return { value, text: `${value}\u00a0${value === 1 ? this.days.SINGULAR : this.days.PLURAL}` };
  });
  protected readonly showInsomnia = !CONSTANTS.RUNNING_AS_WEBINTERFACE;
  protected readonly showMyQuarvSettings = !CONSTANTS.RUNNING_AS_WEBINTERFACE_MYQUARV;
  protected readonly isConfirmed = inject(AccountManagementProvider).isConfirmed;
  /** Not for the account that everybody shares, nor for one that isn't saved yet. */
  protected readonly hasAccountPage = computed(() => {
    const { MyQuarvActive, MyQuarvUser } = this.settings.allSettings();
    return MyQuarvActive && MyQuarvUser === this.editor.copy().MyQuarvUser && !this.settings.isDemo();
  });
}
