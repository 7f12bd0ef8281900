import { computed, inject, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { catchError, defer, finalize, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { Resource } from '@app/feature/bound-rows';
import { chartState } from '@app/feature/device-chart';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { Listed, Resources } from '@app/feature/device-resources';
import { DeviceTasks } from '@app/feature/device-tasks';
import { readBeside } from '@app/feature/read-beside';
import { countedChoices } from '@app/forms';
import { SettingsProvider } from '@app/services/settings';
import { keepsMeasurements } from '@core/model/device-abilities';
import { dosingPumpsOf } from '@features/dosing/dosing-pump.provider';
import { timersOf } from '@features/timers/timer.provider';
import type { AnalyserPara } from './analyser-model';

/** What an analyser does when it is told to. */
export interface AnalyserAction {
  /** A text's key, for its button. */
  readonly text: string;
  /** The analyser's own number for it; 0 ends whatever runs. */
  readonly start: number;
  /** The key of what is asked before. */
  readonly question?: string;
}

export const STOP: AnalyserAction = { text: 'WARDEN.GENERAL.MAINTENANCE.BTN_STOP_ACTION', start: 0 };

const TEXTS = 'WARDEN.GENERAL.MAINTENANCE';

/** Changes with what the analyser does. */
const DOING = ['currentAction', 'actState', 'lastError'] as const satisfies (keyof AnalyserPara)[];

/** The analyser that the tabs of its page edit, and what they tell it to do. Each analyser has a provider of its own. */
export abstract class AnalyserTabsProvider<R extends AnalyserPara = AnalyserPara> extends DeviceRecordEditor<R> {
  protected readonly actions = inject(DeviceTasks);
  private readonly appSettings = inject(SettingsProvider).allSettings;
  /** From a tap until the device has told what it does by then. */
  private readonly isActing = signal(false);

  abstract readonly settings: FieldTree<R>;
  abstract readonly control: FieldTree<R>;
  /** The number of the command that starts its actions. */
  protected abstract readonly command: number;
  /** What its actions use, beside the pump and the tube of the water sample. */
  protected abstract readonly actsWith: readonly (keyof R)[];

  readonly expertMode = computed(() => this.appSettings().ExpertMode);
  readonly dosingPumps = numbersOf(dosingPumpsOf(this.device));
  readonly timers = numbersOf(timersOf(this.device));

  /** The device has it on, and nobody is about to switch it off. */
  readonly isOn = computed(() => this.stored.enabled && this.copy().enabled);

  /** It would act as it was before these edits, perhaps with a pump that does something else by now. */
  readonly mustSaveFirst = computed(
    () => this.copy().enabled && this.isEdited('enabled', 'pumpChannelProbe', 'probeTubeVolume', ...this.actsWith),
  );

  readonly hasChart = keepsMeasurements(this.device);
  readonly chart = chartState(this);

  /** One action at a time; what perhaps runs can be stopped. */
  mayAct({ start }: AnalyserAction): boolean {
    const { currentAction } = this.copy();
    if (!start) return this.isOn() && currentAction !== 0;
    return this.isOn() && currentAction === 0 && !this.isActing() && !this.mustSaveFirst();
  }

  /** Emits once the device has begun. Whatever comes of it, no other one is begun before the device has told what it does. */
  act({ start, question }: AnalyserAction): Observable<unknown> {
    const [loading, failed] = start
      ? ['START_ACTION_MSG', 'ALERT_ACTION_FAILED']
      : ['STOP_ACTION_MSG', 'ALERT_STOP_ACTION_FAILED'];
    return defer(() => {
      this.isActing.set(true);
      return this.device.invokeSpecialFunction(this.command, start, 0, 0, start ? 'start' : 'stop');
    }).pipe(
      tap({ error: () => void this.readDoing().subscribe() }),
      switchMap(() => this.readDoing()),
      this.actions.acting({ question, loading: `${TEXTS}.${loading}`, failed: `${TEXTS}.${failed}.MESSAGE` }),
    );
  }

  /** Takes what has changed in the device; unsaved edits stay. */
  protected merge(change: Partial<R>): void {
    this.rows().forEach((row) => row.merge(change));
  }

  private readDoing(): Observable<unknown> {
    this.merge({ currentAction: null } as Partial<R>);
    return this.resources.read({ resourceIndex: 0 } as Listed<R>, DOING, 'now').pipe(
      tap(({ currentAction, actState, lastError }) => this.merge({ currentAction, actState, lastError } as Partial<R>)),
      // The live values will tell.
      catchError(() => of(undefined)),
      finalize(() => this.isActing.set(false)),
    );
  }
}

const numbersOf = <R extends Resource>(resources: Resources<R>) =>
  readBeside(
    resources.installed().pipe(map((all) => countedChoices(all.map(({ resourceIndex }) => resourceIndex)))),
    [],
  );
