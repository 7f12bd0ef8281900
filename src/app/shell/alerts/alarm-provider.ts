import { computed, Injectable, inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import type { PageName } from '@app/feature/tile-kind';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import type { QuarvDevice } from '@core/model/quarv-device';
import { ALERT_COLORS, type AlertColor, type AppAlert, NEW_FIRMWARE } from './app-alert';
import { DeviceAlerts } from './device-alerts';

/** The one list of what people should know of: alarms of the connected device, and alerts of the app itself. */
@Injectable({ providedIn: 'root' })
export class AlarmProvider {
  private readonly currentDevice = inject(CURRENT_DEVICE);
  private readonly deviceAlerts = inject(DeviceAlerts);
  private readonly translate = inject(TranslateService);
  private readonly numbers = inject(LocaleNumberPipe);
  private reading = new Subscription();
  private readonly ofDevice = signal<readonly AppAlert[]>([]);
  private readonly ofApp = signal<readonly AppAlert[]>([]);

  /** Alarms first, then warnings, then hints. */
  readonly alerts = computed<readonly AppAlert[]>(
    () => {
      const all = [...this.ofDevice(), ...this.ofApp()];
      return ALERT_COLORS.flatMap((color) => all.filter((alert) => alert.color === color));
    },
    // Every answer of the device builds its alerts anew; what shows them hears of real changes only.
    { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) },
  );

  /** Follows the connected device, until `stop`. */
  start(): void {
    this.stop();
    const device = this.currentDevice.get();
    if (!device) return;
    this.compareClocks();
    this.compareFirmware(device);
    if (!device.isWritable())
      this.addInfo('readOnly', this.text('APP.ALARMS.READONLY.TITLE'), this.text('APP.ALARMS.READONLY.INFO'));
    this.reading = this.deviceAlerts.follow(device).subscribe((alerts) => this.ofDevice.set(alerts));
  }

  /** The connection has ended: only those alerts stay that outlive it. */
  stop(): void {
    this.reading.unsubscribe();
    this.ofDevice.set([]);
    this.ofApp.update((alerts) => alerts.filter(({ global }) => global));
  }

  addWarning(type: string, title: string, message: string, linkPage?: PageName, global = false): void {
    this.addAlert('warning', { type, title, message, linkPage, global });
  }

  addInfo(type: string, title: string, message: string): void {
    this.addAlert('info', { type, title, message });
  }

  /** Alerts of the device go by themselves. */
  removeAlert(type: string): void {
    this.ofApp.update((alerts) => alerts.filter((alert) => alert.type !== type));
  }

  /** Tells when the device lives in another time zone than the phone, or its clock is wrong; no longer once that is mended. */
  compareClocks(): void {
    this.removeAlert('timezone');
    const minutes = (this.currentDevice.get()?.timeOffsetToLocalTimeInSeconds ?? 0) / 60;
    if (Math.abs(minutes) <= 29) return;
    const hours = Math.round((minutes / 60) * 2) / 2;
    const value = (hours > 0 ? '+' : '') + this.numbers.transform(hours);
    this.addInfo('timezone', this.text('APP.ALARMS.TIMEZONE.TITLE'), this.text('APP.ALARMS.TIMEZONE.INFO', { value }));
  }

  /** Tells of newer firmware for the device, until its user has seen it. */
  private compareFirmware({ firmwareVersion = Infinity, latestFirmwareVersion }: QuarvDevice): void {
    const { managedDevice, deviceName = '' } = this.currentDevice;
    const seen = managedDevice?.LastFirmwareSkipped?.Device ?? 0;
    if (latestFirmwareVersion <= Math.max(firmwareVersion, seen)) return;
    const key = 'APP.ALARMS.NEW_DEVICE_FIRMWARE';
    this.addInfo(NEW_FIRMWARE, this.text(`${key}.TITLE`), this.text(`${key}.INFO`, { devicename: deviceName }));
  }

  /** Only the first alert of a type is kept. */
  private addAlert(color: AlertColor, alert: Omit<AppAlert, 'color'>): void {
    this.ofApp.update((alerts) =>
      alerts.some(({ type }) => type === alert.type) ? alerts : [...alerts, { ...alert, color }],
    );
  }

  private text(key: string, values?: object): string {
    return this.translate.instant(key, values);
  }
}
