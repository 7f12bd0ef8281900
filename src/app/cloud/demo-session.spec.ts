import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, onTestFinished, vi } from 'vitest';
import { Navigation } from '@app/navigation/navigation';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';
import { SettingsProvider } from '@app/services/settings';
import { DemoSession } from './demo-session';

it('ends a demonstration after five minutes, and nobody else’s login', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const isDemo = signal(false);
  const [saveAll, root] = [vi.fn(async () => isDemo.set(false)), vi.fn()];
  TestBed.configureTestingModule({
    providers: [
      { provide: SettingsProvider, useValue: { isDemo, saveAll } },
      { provide: Navigation, useValue: { root } },
      { provide: OverlaysProvider, useValue: { forceDiscardChanges: vi.fn() } },
      { provide: LoggingProvider, useValue: { log: vi.fn() } },
    ],
  });
  TestBed.inject(DemoSession);
  const after = async (minutes: number, demo: boolean) => {
    isDemo.set(demo);
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(minutes * 60_000);
    return root.mock.calls.length;
  };
  expect([await after(4.9, true), await after(10, false), await after(4.9, true)]).toEqual([0, 0, 0]);
  expect(await after(0.2, true)).toBe(1);
  expect(saveAll).toHaveBeenCalledExactlyOnceWith({ MyQuarvUser: '', MyQuarvPassphrase: '' });
  expect(await after(30, false)).toBe(1);
});
