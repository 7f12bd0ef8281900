import { computed, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { Alerts } from '@app/services/alerts';
import { SettingsProvider } from '@app/services/settings';
import { CONSTANTS } from '@core/model/constants';
import { type ManagedDevice, mayOpen } from '@core/model/managed-device';
import { PushNotificationsParas, sendsPushMessages } from '@core/model/push-notifications-paras';
import { AppRuntime } from '@platform/app-runtime';
import { platformCall } from '@platform/platform-error';
import { PushMessages } from '@platform/push-messages';
import { type Action, type Installation, type ParametersOf, PushPlatform } from '../cloud-actions';
import { ApiResult, type AuthParams, CloudClient, CloudError } from '../cloud-client';
import { messageWords } from './message-words';

const ATTEMPTS = 4;
/** Milliseconds. */
const FAREWELL = 5000;
const LONGEST_SEARCH = 2000;

/** Lets the cloud send messages about the user's devices to this phone. */
@Injectable({ providedIn: 'root' })
export class PushNotificationsProvider {
  private readonly settings = inject(SettingsProvider);
  private readonly devices = inject(QuarvManagedDevicesProvider);
  private readonly client = inject(CloudClient);
  private readonly phone = inject(PushMessages);
  private readonly runtime = inject(AppRuntime);
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  private token?: string;
  private registration?: Promise<boolean>;
  /** How often the phone was to take no more messages. */
  private ends = 0;
  /** The cloud hears of one change after the other, so that the last one holds. */
  private turn: Promise<unknown> = Promise.resolve();

  /** An installed app with an account of the user's own can get messages. */
  readonly isAvailable = computed(
    () => this.phone.isAvailable && this.settings.allSettings().MyQuarvActive && !this.settings.isDemo(),
  );
  readonly isOn = computed(() => this.isAvailable() && this.settings.allSettings().pushNotificationsParas.enabled);
  /** Whose devices send messages. */
  readonly account = computed(() => (this.isOn() ? this.settings.allSettings().MyQuarvUser : undefined));

  /** The phone has told where it gets its messages. */
  get isReady(): boolean {
    return this.isOn() && !!this.token;
  }

  /** The devices that can send messages to this user. */
  offeredDevices(): ManagedDevice[] {
    return this.devices
      .getDevices()
      .filter((device) => device.MyQuarvDevice && mayOpen(device) && sendsPushMessages(device.DeviceModel));
  }

  /** Those of which the user wants messages. */
  chosenDevices(): ManagedDevice[] {
    return this.devices
      .getDevices()
      .filter(({ MyQuarvDevice, pushNotificationsParas }) => MyQuarvDevice && pushNotificationsParas?.enabled);
  }

  /** Whether a device sends messages to this user. What it is called, and its pumps and sensors, is asked anew then. */
  choose(id: number, enabled: boolean): void {
    const { pushNotificationsParas = new PushNotificationsParas() } = this.devices.getDeviceByID(id) ?? {};
    const chosen = { ...pushNotificationsParas, enabled, lastSyncTimestamp: undefined };
    void this.devices.updateDevice(id, { pushNotificationsParas: chosen });
    this.setInstallation().catch(() => undefined);
  }

  /** Switches messages on. They stay off when it fails. */
  async enable(): Promise<boolean> {
    // It holds at once, stored or not.
    void this.saveSwitch(true);
    const isRegistered = await this.register().catch(() => false);
    if (!isRegistered && this.isOn()) await this.disableNotifications();
    return isRegistered;
  }

  /** All ways that switch messages off lead here. */
  async disableNotifications(): Promise<void> {
    await this.saveSwitch(false);
    await this.removeInstallation();
  }

  /**
   * Before the user signs out, also as somebody else: the switch stays as it is, for the next account. When what is left to be done
   * fails, the account stays, and its messages come again.
   */
  async leaveAccount(end: () => Promise<void> = () => Promise.resolve()): Promise<void> {
    const { pushNotificationsParas, MyQuarvUser } = this.settings.allSettings();
    if (this.phone.isAvailable && pushNotificationsParas.enabled && MyQuarvUser) await this.removeInstallation();
    try {
      await end();
    } catch (error) {
      if (this.isOn()) this.register().catch(() => undefined);
      throw error;
    }
  }

  /** Without the consent of the phone's owner messages are switched off. */
  async askPermission(): Promise<boolean> {
    if (await this.phone.askPermission()) return true;
    void this.alerts.tell('NOTIFICATIONS.USEPUSHNOTIFICATIONS.MODAL_PERMISSION.MESSAGE_SYSTEM_SETTINGS_DENIED');
    await this.disableNotifications();
    return false;
  }

  /** Tells the cloud where this phone gets its messages, and from which devices; false when people don't permit that. */
  register(): Promise<boolean> {
    this.registration ??= this.registerPhone().finally(() => (this.registration = undefined));
    return this.registration;
  }

  /** Tells the cloud anew which devices there are and what they call their pumps and sensors. */
  async setInstallation(): Promise<void> {
    const { token } = this;
    if (!token) return;
    const devices = this.chosenDevices();
    for (const { MyQuarvID, DisplayName = '' } of devices)
      this.phone.createChannel(String(MyQuarvID), DisplayName).catch(() => undefined);
    const quarvdevices = devices.map(({ MyQuarvID, DisplayName, apiQuarvDevice }) => ({
      myQuarvID: MyQuarvID,
      displayName: DisplayName,
      apiNotificationQuarvDevice: apiQuarvDevice.apiNotificationQuarvDevice ?? null,
    }));
    const words = messageWords(this.translate.instant('NOTIFICATIONS.SYSTEMSTATUS'));
    const installation = this.installation(token, []);
    const isWanted = () => this.isOn() && this.token === token;
    await this.send('ApiActionNotifications.setInstallation', { ...words, installation, quarvdevices }, isWanted);
  }

  private async registerPhone(): Promise<boolean> {
    if (!(await this.askPermission())) return false;
    await platformCall(
      'register for messages',
      async () => {
        const { ends } = this;
        const token = await this.phone.token();
        if (ends !== this.ends) throw new Error('no longer wanted');
        this.token = token;
        await this.setInstallation();
      },
      CONSTANTS.CONNECT_TIMEOUT_DELAY,
    );
    return true;
  }

  /** Nobody waits long for the cloud: the phone itself takes no messages any more. */
  private removeInstallation(): Promise<void> {
    return platformCall('end of messages', () => this.unregister(), FAREWELL).catch(() => undefined);
  }

  private async unregister(): Promise<void> {
    const login = this.client.login();
    const { token = await this.findToken() } = this;
    this.token = undefined;
    this.ends++;
    const unregistered = this.phone.unregister().catch(() => undefined);
    const removed =
      token &&
      this.send(
        'ApiActionNotifications.removeInstallation',
        { installation: this.installation(token, null) },
        () => true,
        login,
      ).catch(() => undefined);
    await Promise.all([unregistered, removed]);
  }

  private findToken(): Promise<string | undefined> {
    return platformCall('known address', () => this.phone.token(), LONGEST_SEARCH).catch(() => undefined);
  }

  private installation(PushChannel: string, Tags: string[] | null): Installation {
    const Platform = this.runtime.os === 'ios' ? PushPlatform.Apns : PushPlatform.FcmV1;
    return { InstallationId: 'guid', PushChannel, Tags, Platform };
  }

  /** Tries it several times, as long as it is wanted and the cloud doesn't refuse it. */
  private send<A extends Action>(
    action: A,
    parameters: ParametersOf<A>,
    isWanted: () => boolean,
    login?: AuthParams,
  ): Promise<void> {
    const attempt = async (left: number): Promise<void> => {
      if (!isWanted()) throw new Error(`${action}: no longer wanted`);
      try {
        await this.client.send(action, parameters, login);
      } catch (error) {
        const isRefused = error instanceof CloudError && error.status !== ApiResult.ERROR;
        if (isRefused || left === 1) throw error;
        await attempt(left - 1);
      }
    };
    const sent = this.turn.then(() => attempt(ATTEMPTS));
    this.turn = sent.catch(() => undefined);
    return sent;
  }

  private saveSwitch(enabled: boolean): Promise<boolean> {
    return this.settings.saveValue('pushNotificationsParas', { available: true, enabled });
  }
}
