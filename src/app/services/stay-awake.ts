import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { defer, finalize, type Observable } from 'rxjs';
import { AppRuntime } from '@platform/app-runtime';
import { KeepAwake } from '@platform/keep-awake';
import { SettingsProvider } from './settings';

/**
 * Keeps the phone awake where people have set that, and while something runs that its sleep would stop. A browser asks then
 * before the page is closed, which would stop it too.
 */
@Injectable({ providedIn: 'root' })
export class StayAwake {
  private readonly running = signal(0);

  constructor() {
    const [keepAwake, { allSettings }] = [inject(KeepAwake), inject(SettingsProvider)];
    const isNeeded = computed(() => allSettings().Insomnia || this.running() > 0);
    // Both ways: a phone keeps its state over a restart of the app. Not every browser can do it.
    effect(() => void keepAwake.set(isNeeded()).catch(() => undefined));
    inject(AppRuntime).askBeforeEnd(() => this.running() > 0);
  }

  during<T>(task: Observable<T>): Observable<T> {
    return defer(() => {
      this.running.update((count) => count + 1);
      return task.pipe(finalize(() => this.running.update((count) => count - 1)));
    });
  }
}
