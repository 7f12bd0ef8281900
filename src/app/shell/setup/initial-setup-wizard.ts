import { Component, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline, cloudOutline, languageOutline } from 'ionicons/icons';
import { from, map } from 'rxjs';
import { MyQuarvLoginModal } from '@app/cloud/pages';
import { RowGroup, SelectRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { AppLanguage } from '@app/services/app-language';
import { SettingsProvider } from '@app/services/settings';
import { LANGUAGES } from '@app/settings/languages';
import { MarkupText } from '@app/widgets/markup-text';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { CONSTANTS } from '@core/model/constants';

addIcons({ checkmarkCircleOutline, cloudOutline, languageOutline });

enum SetupStep {
  START,
  ENABLE_MYQUARV,
  CLOUD_STORAGE,
  FINISHED,
}
const { START, ENABLE_MYQUARV, CLOUD_STORAGE, FINISHED } = SetupStep;

/**
 * The first questions to somebody who has just installed the app. The settings keep the answers in memory until the end: who
 * leaves before begins anew.
 */
@Component({
  selector: 'app-initial-setup-wizard',
  imports: [IonButton, IonIcon, MarkupText, RowGroup, SelectRow, Slide, TranslatePipe, WizardFrame],
  templateUrl: './initial-setup-wizard.html',
  styles: `
    .sign {
      display: block;
      margin: 24px auto;
      color: var(--app-accent);
      font-size: 64px;
    }
    h2 {
      margin: var(--app-gap) 0;
      font-size: var(--app-text-l);
      font-weight: 600;
    }
    .notes {
      margin: var(--app-gap) 0 var(--app-pad);
      line-height: 1.5;
    }
  `,
})
export class InitialSetupWizardPage {
  private readonly settings = inject(SettingsProvider);
  private readonly appLanguage = inject(AppLanguage);
  private readonly modals = inject(Modals);

  protected readonly Step = SetupStep;
  protected readonly languages = LANGUAGES;
  protected readonly language = form(signal(this.settings.allSettings().Language ?? ''));
  protected readonly lastMessage = CONSTANTS.RUNNING_AS_WEBINTERFACE
    ? 'MESSAGE_FOR_WEBINTERFACE'
    : 'MESSAGE_FOR_MOBILE';
  protected readonly hasOtherDevices = !CONSTANTS.RUNNING_AS_WEBINTERFACE;

  protected readonly slides: SlidesProvider<SetupStep> = new SlidesProvider<SetupStep>([
    { ID: START, onNext: () => from(this.useLanguage()).pipe(map(() => ENABLE_MYQUARV)) },
    // Whoever comes back here is asked again.
    { ID: ENABLE_MYQUARV, onEnter: () => this.keep({ MyQuarvActive: false, MyQuarvUser: '', MyQuarvPassphrase: '' }) },
    { ID: CLOUD_STORAGE, onEnter: () => this.keep({ UseCloudStorage: false }) },
    { ID: FINISHED },
  ]);

  constructor() {
    stayOpen({ while: () => true });
    this.keep({ UseCloudStorage: false });
  }

  protected async myQuarvLogin(): Promise<void> {
    const signIn = await this.modals.open(MyQuarvLoginModal);
    if (!signIn?.login) return;
    const { authUserName: MyQuarvUser, authPassphrase: MyQuarvPassphrase } = signIn.login;
    this.keep({ MyQuarvActive: true, MyQuarvUser, MyQuarvPassphrase });
    this.slides.slideTo(CLOUD_STORAGE);
  }

  protected enableCloudStorage(): void {
    this.keep({ UseCloudStorage: true });
    this.slides.slideTo(FINISHED);
  }

  private keep(answer: Parameters<SettingsProvider['saveAll']>[0]): void {
    void this.settings.saveAll(answer);
  }

  private async useLanguage(): Promise<void> {
    this.keep({ Language: this.language().value() });
    await this.appLanguage.initAppLanguage();
  }
}
