import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, EMPTY, finalize, map, type Observable, of, tap } from 'rxjs';
import { isRefused } from '@app/feature/held-command';
import { DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { program, programmableDevices } from './programmable-devices';

export enum ProgrammingStep {
  START,
  INFO,
  PROGRAM,
  DONE,
}
const { START, INFO, PROGRAM, DONE } = ProgrammingStep;

/** No device has a function of this name: it asks for one. */
export const NONE = 'NONE';

/** The way through the programming of one device. */
@Injectable()
export class DeviceProgramming {
  private readonly device = inject(DEVICE);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);

  readonly devices = programmableDevices(this.device);
  readonly chosenDevice = signal<{ name: string | null }>({ name: null });
  /** Another device has other functions, or other commands for the same. */
  readonly chosenFunction = linkedSignal({
    source: () => this.chosenDevice().name,
    computation: () => ({ name: NONE }),
  });
  /** Which texts tell how it has ended. After a lost answer nobody knows. */
  readonly outcome = signal<'SLIDE_DONE' | 'SLIDE_ERROR' | 'SLIDE_UNKNOWN'>('SLIDE_ERROR');

  readonly slides = new SlidesProvider<ProgrammingStep>([
    { ID: START, NextStepID: INFO, isValid: () => this.chosenDevice().name !== null },
    { ID: INFO, NextStepID: PROGRAM },
    { ID: PROGRAM, isValid: () => this.chosenFunction().name !== NONE, onNext: () => this.send() },
    { ID: DONE, canGoBack: () => false },
  ]);

  private readonly target = computed(() => this.devices.find(({ name }) => name === this.chosenDevice().name));
  readonly functions = computed(() => this.target()?.functions ?? []);

  private send(): Observable<ProgrammingStep> {
    const target = this.target();
    const chosen = this.functions().find(({ name }) => name === this.chosenFunction().name);
    if (!target || !chosen) return EMPTY;
    const text = this.translate.instant('1TO10V_INTERFACES.PROGRAM_DEVICE_WIZARD.PROGRAMMING');
    return program(this.device, target, chosen).pipe(
      map(() => 'SLIDE_DONE' as const),
      catchError((error: unknown) => of(isRefused(error) ? ('SLIDE_ERROR' as const) : ('SLIDE_UNKNOWN' as const))),
      tap((outcome) => this.outcome.set(outcome)),
      map(() => DONE),
      finalize(this.overlays.loadingMessage.present({ text })),
    );
  }
}
