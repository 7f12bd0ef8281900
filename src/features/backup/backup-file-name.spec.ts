// @vitest-environment node

import { expect, it, vi } from 'vitest';
import { getFileName } from './backup-file-name';

it('names the files of a backup so that each phone keeps them apart', () => {
  vi.useFakeTimers({ now: new Date(2026, 10, 18, 7, 5) });
  const names = (...words: [string, string]) =>
    [false, true].map((isOnPhone) => getFileName(words, ['Settings', 'of'], isOnPhone));
  expect(names('Réglages', 'du')).toEqual(['Réglages du 2026-11-18 07-05.par', 'Reglages du 2026-11-18 07-05.par']);
  expect(names('设置', '日期')).toEqual(['设置 日期 2026-11-18 07-05.par', 'Settings of 2026-11-18 07-05.par']);
  vi.useRealTimers();
});
