import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, map, type Observable, retry, switchMap, timer } from 'rxjs';
import type { MiscAlarms } from '@core/model/alarm-masks';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { AppAlert } from './app-alert';

/** The alarms that belong to no list of resources. */
const MISC_ALERTS: readonly [flag: keyof MiscAlarms, type: string, title: string, message: string][] = [
  ['Powercut_IsPowercut', 'powercut', 'APP.ALARMS.POWERCUT.TITLE', 'APP.ALARMS.POWERCUT.ALARM'],
  ['MXBStatus_IsAliveError', 'mxbcom', 'APP.ALARMS.MXBCOM.TITLE', 'APP.ALARMS.MXBCOM.ALARM'],
  ['KhWarden_IsRangeAlarm', 'khw', 'APP.ALARMS.WARDEN.KH_TITLE', 'APP.ALARMS.WARDEN.ALARM_RANGE'],
  ['KhWarden_IsLeakageAlarm', 'khw', 'APP.ALARMS.WARDEN.KH_TITLE', 'APP.ALARMS.WARDEN.ALARM_LEAKAGE'],
  ['IonWarden_IsRangeAlarm', 'ionw', 'APP.ALARMS.WARDEN.ION_TITLE', 'APP.ALARMS.WARDEN.ALARM_RANGE'],
  ['IonWarden_IsLeakageAlarm', 'ionw', 'APP.ALARMS.WARDEN.ION_TITLE', 'APP.ALARMS.WARDEN.ALARM_LEAKAGE'],
];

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
    return defer(() => import('@features/alarms/alarms.provider')).pipe(
      switchMap(({ followAlarms }) => followAlarms(device)),
      retry({ delay: tryAgain }),
      map(({ misc, sensors, dosingPumps, levelControls, dosingPumpWarnings }) => [
        ...this.miscAlerts(misc),
        ...sensors.map((sensor) => this.sensorAlert(sensor)),
        ...this.numbered('dosingPump', pump)(dosingPumps),
        ...this.numbered('levelControl', 'APP.ALARMS.LEVEL_CONTROL')(levelControls),
        ...this.numbered('dosingPump', pump, 'WARNING')(dosingPumpWarnings),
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

  /** Alerts of resources that are called by their number, counted from 1. */
  private numbered(type: string, texts: string, kind: 'ALARM' | 'WARNING' = 'ALARM') {
    return (indexes: readonly number[]): AppAlert[] =>
      indexes.map((index) => ({
        ...this.alarm(type, `${this.text(`${texts}.TITLE`)} ${index + 1}`, `${texts}.${kind}`, index),
        color: kind === 'ALARM' ? 'danger' : 'warning',
      }));
  }

  private alarm(type: string, title: string, message: string, resourceIndex?: number): AppAlert {
    return { type, color: 'danger', title, message: this.text(message), resourceIndex };
  }

  private text(key: string): string {
    return this.translate.instant(key);
  }
}
