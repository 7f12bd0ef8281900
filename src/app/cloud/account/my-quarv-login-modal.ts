import { Component, computed, ElementRef, inject, input, type OnInit, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { cloudOutline } from 'ionicons/icons';
import { filter, from, ignoreElements, map, NEVER, type Observable, of } from 'rxjs';
import { RowGroup, SelectRow, TextRow, ToggleRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { LANGUAGES } from '@app/settings/languages';
import { Restart } from '@app/shell/restart';
import { MarkupText } from '@app/widgets/markup-text';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { CONSTANTS } from '@core/model/constants';
import { AccountCookie } from '@platform/account-cookie';
import { InAppBrowser } from '@platform/in-app-browser';
import type { User } from '../cloud-actions';
import type { AuthParams } from '../cloud-client';
import { addressRules, confirmationRules, NO_ENTRY, registrationRules, resetRules, signInRules } from './account-entry';
import { AccountManagementProvider } from './account-management.provider';
import { NewPassphraseRows, ProfileRows } from './account-rows';
import { AccountTasks } from './account-tasks';

addIcons({ cloudOutline });

/** For what it is opened: to sign in, also while the cloud can't be reached, or to confirm the account with its code. */
export type LoginMode = 'login' | 'returnWhenOffline' | 'confirmAccount';

/** How it ended. The login is still to be stored; there is none when an account was only confirmed. */
export interface SignIn {
  readonly login?: AuthParams;
  readonly confirmed: boolean;
}

enum LoginStep {
  LOGIN,
  PASSWORD_RESET,
  REGISTRATION,
  CODE_SENT_INFO,
  USER_DATA,
  VERIFY_CODE,
  SUCCESS,
  DEMO_LOGIN,
}
const { LOGIN, PASSWORD_RESET, REGISTRATION, CODE_SENT_INFO, USER_DATA, VERIFY_CODE, SUCCESS, DEMO_LOGIN } = LoginStep;

const TEXTS = 'APP.MODAL_MYQUARV_LOGIN';
const CODE_TEXTS = 'APP.MYQUARV_VERIFY_CODE';

/** A code is needed for three things, which differ in their texts. */
const FLOWS = {
  reset: {
    title: `${TEXTS}.TITLE_RESETPW`,
    sent: [`${CODE_TEXTS}.INFO`, `${CODE_TEXTS}.INFO_PASSWORD_RESET`],
    heading: `${CODE_TEXTS}.TITLE_PASSWORD_RESET`,
    message: [`${CODE_TEXTS}.MESSAGE`, `${CODE_TEXTS}.MESSAGE_PASSWORD_RESET`],
    verify: `${TEXTS}.BTN_RESET_PWD_CHANGE`,
    success: `${CODE_TEXTS}.SUCCESS_PASSWORD_RESET`,
  },
  registration: {
    title: `${TEXTS}.TITLE_REGISTER`,
    sent: [`${CODE_TEXTS}.INFO_REGISTRATION`],
    heading: `${CODE_TEXTS}.TITLE_REGISTRATION`,
    message: [`${CODE_TEXTS}.MESSAGE`, `${CODE_TEXTS}.MESSAGE_REGISTRATION`],
    verify: `${TEXTS}.BTN_VERIFY_ACCOUNT`,
    success: `${CODE_TEXTS}.SUCCESS_REGISTRATION`,
  },
  confirmation: {
    title: `${TEXTS}.TITLE_CONFIRM_ACC`,
    sent: [`${CODE_TEXTS}.INFO`],
    heading: `${CODE_TEXTS}.TITLE_REGISTRATION`,
    message: [`${CODE_TEXTS}.MESSAGE`],
    verify: `${TEXTS}.BTN_VERIFY_ACCOUNT`,
    success: `${CODE_TEXTS}.SUCCESS_CONFIRMATION`,
  },
};

const never = () => false;

/** How long the cloud's page keeps people signed in, in days. */
const STAY = 365;
const QUARTER_OF_AN_HOUR = 1 / 96;

/** Signs in to the cloud account. Who has none yet, or has forgotten its passphrase, is led through that too. */
@Component({
  selector: 'app-my-quarv-login-modal',
  imports: [
    IonButton,
    IonIcon,
    IonItem,
    MarkupText,
    NewPassphraseRows,
    ProfileRows,
    RowGroup,
    SelectRow,
    Slide,
    TextRow,
    ToggleRow,
    TranslatePipe,
    WizardFrame,
  ],
  templateUrl: './my-quarv-login-modal.html',
  styles: `
    .notes {
      margin: var(--app-gap) 0 var(--app-pad);
      line-height: 1.5;
    }
    .logo {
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
  `,
})
export class MyQuarvLoginModalPage implements OnInit {
  readonly mode = input<LoginMode>('login');
  /** Whose account it is, if not that of the settings. */
  readonly username = input<string>();
  /** Nothing is possible without an account: there is no cross. */
  readonly disableDismiss = input(false);
  declare readonly result?: SignIn;

  private readonly account = inject(AccountManagementProvider);
  private readonly tasks = inject(AccountTasks);
  private readonly overlays = inject(OverlaysProvider);
  private readonly modals = inject(Modals);
  private readonly browser = inject(InAppBrowser);
  private readonly translate = inject(TranslateService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly settings = inject(SettingsProvider);
  private readonly cookie = inject(AccountCookie);
  private readonly restart = inject(Restart);

  private readonly entry = signal(NO_ENTRY);
  private readonly userName = computed(() => this.entry().UserName.trim());
  /** One form for each step, all over the same entry. */
  protected readonly signIn = form(this.entry, signInRules);
  protected readonly address = form(this.entry, addressRules);
  protected readonly registration = form(this.entry, registrationRules);
  protected readonly confirmation = form(this.entry, confirmationRules);
  protected readonly reset = form(this.entry, resetRules);
  protected readonly profile = form(this.entry);
  /** As the cloud has it since the registration. */
  private registered?: User;

  protected readonly isCloudPage = CONSTANTS.RUNNING_AS_WEBINTERFACE_MYQUARV;
  protected readonly languages = LANGUAGES;
  protected readonly language = form(signal(this.settings.allSettings().Language ?? ''));
  protected readonly stayLoggedIn = form(signal(false));

  protected readonly Step = LoginStep;
  protected readonly hasDemo = !!CONSTANTS.MYQUARV_DEMO.USER;
  protected readonly flow = signal<keyof typeof FLOWS>('registration');
  protected readonly texts = computed(() => FLOWS[this.flow()]);
  protected readonly title = computed(() =>
    [LOGIN, DEMO_LOGIN].includes(this.slides.currentStep().ID) ? `${TEXTS}.TITLE` : this.texts().title,
  );

  protected readonly slides: SlidesProvider<LoginStep> = new SlidesProvider<LoginStep>([
    {
      ID: LOGIN,
      nextText: () => 'SHARED.BUTTONS.LOGIN',
      isValid: () => this.signIn().valid(),
      onNext: () => this.login(this.userName(), this.entry().passphrase),
      onEnter: () => this.startTyping(),
    },
    {
      ID: PASSWORD_RESET,
      nextText: () => `${TEXTS}.BTN_RESET_PWD_CODE`,
      isValid: () => this.address().valid(),
      onNext: () => this.then(CODE_SENT_INFO, () => this.account.passphraseChangeCodeSend(this.userName())),
      onEnter: () => this.startTyping(),
    },
    {
      ID: REGISTRATION,
      nextText: () => `${TEXTS}.BTN_REGISTER`,
      isValid: () => this.registration().valid(),
      onNext: () => this.then(CODE_SENT_INFO, () => this.register()),
      onEnter: () => this.startTyping(),
    },
    {
      ID: CODE_SENT_INFO,
      canGoBack: never,
      onNext: () => of(this.flow() === 'registration' ? USER_DATA : VERIFY_CODE),
    },
    {
      ID: USER_DATA,
      canGoBack: never,
      nextText: () => 'SHARED.BUTTONS.SAVE',
      isValid: () => this.profile().dirty(),
      onNext: () => this.then(VERIFY_CODE, () => this.saveProfile()),
    },
    {
      ID: VERIFY_CODE,
      canGoBack: never,
      nextText: () => this.texts().verify,
      isValid: () => (this.flow() === 'reset' ? this.reset : this.confirmation)().valid(),
      onNext: () => this.then(SUCCESS, () => this.verifyCode()),
      onEnter: () => this.startTyping(),
    },
    { ID: SUCCESS, canGoBack: never, nextText: () => 'SHARED.BUTTONS.OK', onNext: () => this.finish() },
    {
      ID: DEMO_LOGIN,
      nextText: () => 'SHARED.BUTTONS.LOGIN',
      onNext: () => this.login(CONSTANTS.MYQUARV_DEMO.USER, CONSTANTS.MYQUARV_DEMO.PASSWORD),
    },
  ]);

  constructor() {
    stayOpen({ while: () => this.disableDismiss() });
  }

  ngOnInit(): void {
    const { MyQuarvUser = '' } = this.settings.allSettings();
    this.entry.set({ ...NO_ENTRY, UserName: this.username() ?? MyQuarvUser });
    if (this.mode() === 'confirmAccount') this.begin('confirmation', CODE_SENT_INFO);
  }

  /** What was typed for another purpose before is gone. */
  protected begin(flow: keyof typeof FLOWS, step: LoginStep): void {
    this.flow.set(flow);
    this.entry.update(({ UserName, passphrase }) => ({ ...NO_ENTRY, UserName, passphrase }));
    this.slides.slideTo(step);
  }

  /** The page begins anew in the other language. */
  protected async languageChanged(): Promise<void> {
    await this.settings.saveValue('Language', this.language().value());
    await this.restart.restartApp();
  }

  protected openPrivacyPolicy(): void {
    void this.browser.open(this.translate.instant('URLS.QUARV_INFO.PRIVACY_STATEMENT'));
  }

  protected async resendCode(): Promise<void> {
    const isReset = this.flow() === 'reset';
    const isSent = await this.tasks.run(() =>
      isReset ? this.account.passphraseChangeCodeSend(this.userName()) : this.account.registerCodeSend(this.userName()),
    );
    if (isSent) this.overlays.toast(this.translate.instant(`${CODE_TEXTS}.TOAST_CODE_SENT`));
  }

  /** Moves on when the task is done, and stays where it has failed. */
  private then(step: LoginStep, task: () => Promise<unknown>): Observable<LoginStep> {
    return from(this.tasks.run(task)).pipe(
      filter((isDone) => isDone),
      map(() => step),
    );
  }

  private login(authUserName: string, passphrase: string): Observable<LoginStep> {
    const signIn = async () => {
      const login = { authUserName, authPassphrase: this.account.encryptPassphrase(passphrase) };
      const confirmed = await this.account.getAuthentication(login).catch((error) => {
        const isOffline = this.account.getError(error) === 'UNKNOWN';
        if (isOffline && this.mode() === 'returnWhenOffline') return false;
        throw error;
      });
      if (this.isCloudPage) this.cookie.set(authUserName, this.stayLoggedIn().value() ? STAY : QUARTER_OF_AN_HOUR);
      await this.modals.close({ login, confirmed } satisfies SignIn);
    };
    return from(this.tasks.run(signIn)).pipe(ignoreElements());
  }

  private async register(): Promise<void> {
    this.registered = await this.account.register(this.userName(), this.entry().passphraseNew);
  }

  private async saveProfile(): Promise<void> {
    const { FirstName, LastName, City, Country, passphraseNew } = this.entry();
    const login = { authUserName: this.userName(), authPassphrase: this.account.encryptPassphrase(passphraseNew) };
    await this.account.setApplicationUser({ ...this.registered!, FirstName, LastName, City, Country }, login);
  }

  private verifyCode(): Promise<void> {
    const { passphraseNew, code } = this.entry();
    return this.flow() === 'reset'
      ? this.account.passphraseChangeCodeVerify(this.userName(), passphraseNew, code.trim())
      : this.account.registerCodeVerify(this.userName(), code.trim());
  }

  private finish(): Observable<LoginStep> {
    if (this.mode() !== 'confirmAccount') {
      // The one that people have just chosen, in place of what they may have tried before.
      this.entry.update((entry) => ({ ...entry, passphrase: entry.passphraseNew }));
      return of(LOGIN);
    }
    void this.modals.close({ confirmed: true } satisfies SignIn);
    return NEVER;
  }

  /** Puts the cursor into the first field that is still empty, once the slide has come in. */
  private startTyping(): () => void {
    const timer = setTimeout(() => {
      const fields = [...this.host.querySelectorAll<HTMLIonInputElement>('ion-input')];
      void fields.find(({ value }) => !value)?.setFocus();
    }, 600);
    return () => clearTimeout(timer);
  }
}
