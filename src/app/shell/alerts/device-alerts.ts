import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { map, type Observable, retry, switchMap, timer } from 'rxjs';
import type { FeederAlarm, MiscAlarms } from '@core/model/alarm-masks';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { AppAlert, DeviceAlertType } from './app-alert';

/** Of the texts of a resource. */
type Kind = 'ALARM' | 'ALARM_IR_BARRIER' | 'WARNING';

/** The alarms that belong to no list of resources. */
const MISC_ALERTS: readonly [flag: keyof MiscAlarms, type: DeviceAlertType, title: string, message: string][] = [
  ['Powercut_IsPowercut', 'powercut', 'APP.ALARMS.POWERCUT.TITLE', 'APP.ALARMS.POWERCUT.ALARM'],
  ['MXBStatus_IsAliveError', 'mxbcom', 'APP.ALARMS.MXBCOM.TITLE', 'APP.ALARMS.MXBCOM.ALARM'],
  ['KhWarden_IsRangeAlarm', 'khw', 'APP.ALARMS.WARDEN.KH_TITLE', 'APP.ALARMS.WARDEN.ALARM_RANGE'],
  ['KhWarden_IsLeakageAlarm', 'khw', 'APP.ALARMS.WARDEN.KH_TITLE', 'APP.ALARMS.WARDEN.ALARM_LEAKAGE'],
  ['IonWarden_IsRangeAlarm', 'ionw', 'APP.ALARMS.WARDEN.ION_TITLE', 'APP.ALARMS.WARDEN.ALARM_RANGE'],
  ['IonWarden_IsLeakageAlarm', 'ionw', 'APP.ALARMS.WARDEN.ION_TITLE', 'APP.ALARMS.WARDEN.ALARM_LEAKAGE'],
];

/** Milliseconds in which a slow phone has read what lies at the top of the first page. */
const FIRST_VALUES = 1000;

/** No alarm may stay unheard because the link was down for a while. */
function tryAgain(error: unknown): Observable<unknown> {
  console.error('alarms not read', error);
  return timer(10_000);
}

/** Puts the alarms and warnings of a device into words. */
@Injectable({ providedIn: 'root' })
export class DeviceAlerts {
  private readonly translate = inject(TranslateService);

  /** All of them, each time that the device has told of some. */
  follow(device: QuarvDevice): Observable<AppAlert[]> {
    const pump = 'APP.ALARMS.DOSING_PUMP';
    return timer(FIRST_VALUES).pipe(
      switchMap(() => import('@features/alarms/alarms.provider')),
      switchMap(({ followAlarms }) => followAlarms(device)),
      retry({ delay: tryAgain }),
      map((alarms) => [
        ...this.miscAlerts(alarms.misc),
        ...alarms.sensors.map((sensor) => this.sensorAlert(sensor)),
        ...this.numbered('dosingPump', pump)(alarms.dosingPumps),
        ...this.numbered('levelControl', 'APP.ALARMS.LEVEL_CONTROL')(alarms.levelControls),
        ...alarms.feeders.flatMap((one) => this.feederAlerts(one)),
        ...this.numbered('dosingPump', pump, 'WARNING')(alarms.dosingPumpWarnings),
        ...this.numbered('feeder', 'APP.ALARMS.FEEDER', 'WARNING')(alarms.feederWarnings),
        ...alarms.reminders.map((reminder) => this.reminderAlert(reminder)),
      ]),
    );
  }

  private miscAlerts(misc: MiscAlarms): AppAlert[] {
    const raised = MISC_ALERTS.filter(([flag]) => misc[flag]);
    return [
      ...raised.map(([, type, title, message]) => this.alarm(type, this.text(title), message)),
      ...this.numbered('flowSensor', 'APP.ALARMS.FLOW_SENSOR')(misc.Flowsensors_AlarmIndexes),
    ];
  }

  private sensorAlert({ resourceIndex, name }: { resourceIndex: number; name: string }): AppAlert {
    return this.alarm('sensor', name, 'APP.ALARMS.SENSOR.ALARM', resourceIndex);
  }

  private feederAlerts({ resourceIndex, IsAlarm, IsIRBarrierAlarm }: FeederAlarm): AppAlert[] {
    const alert = (kind: Kind) => this.numbered('feeder', 'APP.ALARMS.FEEDER', kind)([resourceIndex]);
    return [...(IsAlarm ? alert('ALARM') : []), ...(IsIRBarrierAlarm ? alert('ALARM_IR_BARRIER') : [])];
  }

  private reminderAlert({ resourceIndex, text }: { resourceIndex: number; text: string }): AppAlert {
    const title = `${this.text('APP.ALARMS.REMINDER.TITLE')} ${resourceIndex + 1}`;
    return { type: 'reminder', color: 'info', title, message: text, resourceIndex };
  }

  /** Alerts of resources that are called by their number, counted from 1. */
  private numbered(type: DeviceAlertType, texts: string, kind: Kind = 'ALARM') {
    return (indexes: readonly number[]): AppAlert[] =>
      indexes.map((index) => ({
        ...this.alarm(type, `${this.text(`${texts}.TITLE`)} ${index + 1}`, `${texts}.${kind}`, index),
        color: kind === 'WARNING' ? 'warning' : 'danger',
      }));
  }

  private alarm(type: DeviceAlertType, title: string, message: string, resourceIndex?: number): AppAlert {
    return { type, color: 'danger', title, message: this.text(message), resourceIndex };
  }

  private text(key: string): string {
    return this.translate.instant(key);
  }
}
