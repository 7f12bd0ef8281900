import { TestBed } from '@angular/core/testing';
import { TimeoutError } from '@core/link/errors';
import { defer, of, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { readBeside } from './read-beside';

it('asks a device again that was silent, and breaks no page meanwhile', async () => {
  vi.useFakeTimers();
  let isSilent = true;
  const read = defer(() => (isSilent ? throwError(() => new TimeoutError()) : of([1, 2])));
  const timers = TestBed.runInInjectionContext(() => readBeside(read, []));
  await vi.advanceTimersByTimeAsync(12_000);
  expect(timers()).toEqual([]);
  isSilent = false;
  await vi.advanceTimersByTimeAsync(5000);
  expect(timers()).toEqual([1, 2]);
  vi.useRealTimers();
});
