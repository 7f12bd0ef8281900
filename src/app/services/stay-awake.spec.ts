import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KeepAwake } from '@platform/keep-awake';
import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { SettingsProvider } from './settings';
import { StayAwake } from './stay-awake';

it('keeps the phone awake until the last task has ended, and then as people want it', () => {
  const told: boolean[] = [];
  const allSettings = signal({ Insomnia: false });
  TestBed.configureTestingModule({
    providers: [
      { provide: KeepAwake, useValue: { set: async (awake: boolean) => void told.push(awake) } },
      { provide: SettingsProvider, useValue: { allSettings } },
    ],
  });
  const stayAwake = TestBed.inject(StayAwake);
  const now = () => {
    TestBed.tick();
    return told.at(-1);
  };
  expect(now()).toBe(false);
  const [backup, update] = [new Subject(), new Subject()];
  stayAwake.during(backup).subscribe();
  const listener = stayAwake.during(update).subscribe();
  expect(now()).toBe(true);
  backup.complete();
  expect(now()).toBe(true);
  listener.unsubscribe();
  expect(now()).toBe(false);
  allSettings.set({ Insomnia: true });
  expect(now()).toBe(true);
});
