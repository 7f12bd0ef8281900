import { signal } from '@angular/core';
import { Countdowns, type Told } from '@app/feature/countdowns';
import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import { perDevice } from '@app/feature/per-device';
import type { ResourceSource } from '@app/feature/resource-lists';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { mergeMap, type Observable, switchMap } from 'rxjs';
import { MAINTENANCE_STATES, MAINTENANCES } from './maintenance-codes';
import type { MaintenancePara, MaintenanceState } from './maintenance-model';

const OFTEN_CHANGED = ['duration', 'ActivatedDuringPowercut', 'PowercutMode', 'PowercutTimeout'];

class Maintenances extends DeviceResources<MaintenancePara> {
  /** What one does to outputs lies in dozens of codes: a wired controller would take a minute each time that a page is opened. */
  override read(one: Listed<MaintenancePara>, extent: Extent, age: Age = 'known'): Observable<MaintenancePara> {
    if (extent !== 'all' || age !== 'fresh') return super.read(one, extent, age);
    return super.read(one, OFTEN_CHANGED, age).pipe(switchMap(() => super.read(one, extent, 'known')));
  }
}

export const maintenancesOf = (device: QuarvDevice) => new Maintenances(device, MAINTENANCES);

/** For lists of other features. */
export const listedMaintenances: ResourceSource<MaintenancePara> = {
  resources: maintenancesOf,
  noun: 'MAINTENANCE.TITLE',
};

const ENDED_BY_HAND = 1;

/** Starts and stops the maintenances of a device, and knows which of them run, and why. */
class RunningMaintenances {
  private readonly states = signal<readonly MaintenanceState[]>([]);

  readonly countdowns: Countdowns;

  constructor(private readonly device: QuarvDevice) {
    this.countdowns = new Countdowns(device, {
      name: 'maintenance',
      unit: 'minutes',
      texts: {
        start: { loading: 'MAINTENANCE.LOADING_START', failed: 'MAINTENANCE.ALERT_FAILED.MESSAGE_START' },
        stop: { loading: 'MAINTENANCE.LOADING_STOP', failed: 'MAINTENANCE.ALERT_FAILED.MESSAGE_STOP' },
      },
      start: (index) => this.send(1, index),
      stop: (index) => this.send(0, index),
      follow: () => this.follow(),
    });
  }

  /** A power cut that concerns this maintenance: it then runs until the power is back. */
  isPowercut(index: number): boolean {
    const { isLineCut, ActivatedDuringPowercut } = this.stateOf(index);
    return !!isLineCut && !!ActivatedDuringPowercut;
  }

  /** The power cut is over, but only a hand ends the maintenance. */
  awaitsHand(index: number): boolean {
    const { ActivatedDuringPowercut, PowercutMode, remainingTime } = this.stateOf(index);
    return !!ActivatedDuringPowercut && PowercutMode === ENDED_BY_HAND && remainingTime === 0;
  }

  /** Nobody knows for how long it still runs: a device tells this in the last minute too. */
  hasNoTime(index: number): boolean {
    return this.stateOf(index).remainingTime === 0;
  }

  /** Null while nobody knows. */
  isLineCut(index: number): boolean | null {
    return this.stateOf(index).isLineCut;
  }

  private stateOf(index: number): MaintenanceState {
    return this.states()[index] ?? MAINTENANCE_STATES.empty;
  }

  private send(on: 0 | 1, index: number): Observable<true> {
    return this.device.invokeSpecialFunction(DEVICE_DEFS.SF_MAINTENANCE, on, index, 0, on ? 'repeat' : 'stop');
  }

  private follow(): Observable<readonly [index: number, told: Told]> {
    const resources = new DeviceResources(this.device, MAINTENANCE_STATES);
    return resources.installed().pipe(
      switchMap((installed) => {
        this.states.set(installed.map((one) => ({ ...resources.empty, ...one })));
        return resources.follow(this.states, 'all', 2500);
      }),
      mergeMap((change) => {
        const { resourceIndex: index } = change;
        this.states.update((states) => states.with(index, { ...states[index]!, ...change }));
        const { active, remainingTime } = this.stateOf(index);
        // What a slow device tells before this says nothing on whether it runs.
        if (active === null && !('active' in change)) return [];
        const told = { active: active ?? undefined, remainingTime: remainingTime ?? undefined };
        return [[index, this.isPowercut(index) ? { ...told, remainingTime: null } : told] as const];
      }),
    );
  }
}

export const runningMaintenancesOf = perDevice((device) => new RunningMaintenances(device));
