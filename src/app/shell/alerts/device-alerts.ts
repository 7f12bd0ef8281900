import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { combineLatest, defer, map, type Observable, of, retry, startWith, switchMap, timer } from 'rxjs';
import type { MiscAlarms } from '@core/model/alarm-masks';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { AppAlert } from './app-alert';

/** In units of 10 ms. */
const PERIOD = 250;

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

/** The newest alerts of all parts in one list, the first parts first. */
const listed = (parts: Observable<AppAlert[]>[]): Observable<AppAlert[]> =>
  combineLatest(parts.map((part) => part.pipe(retry({ delay: tryAgain }), startWith([])))).pipe(
    map((lists) => lists.flat()),
  );

/** Puts the alarms and warnings of a device into words. */
@Injectable({ providedIn: 'root' })
export class DeviceAlerts {
  private readonly translate = inject(TranslateService);

  /** All of them, each time that the device has told of some. */
  follow(device: QuarvDevice): Observable<AppAlert[]> {
    return defer(() => import('@features/alarms/alarms.provider')).pipe(
      retry({ delay: tryAgain }),
      switchMap(({ alarmsOf }) => {
        const alarms = alarmsOf(device);
        if (!alarms) return of([]);
        const pump = 'APP.ALARMS.DOSING_PUMP';
        return listed([
          alarms.connectAlarmMisc(PERIOD).pipe(map((misc) => this.miscAlerts(misc))),
          alarms.connectAlarmSensors(PERIOD).pipe(map((sensors) => sensors.map((sensor) => this.sensorAlert(sensor)))),
          alarms.connectAlarmDosingPumpsAlarm(PERIOD).pipe(map(this.numbered('dosingPump', pump))),
          alarms.connectAlarmLevelControls(PERIOD).pipe(map(this.numbered('levelControl', 'APP.ALARMS.LEVEL_CONTROL'))),
          alarms.connectAlarmDosingPumpsWarning(PERIOD).pipe(map(this.numbered('dosingPump', pump, 'WARNING'))),
        ]);
      }),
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
    return (indexes: number[]): AppAlert[] =>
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
