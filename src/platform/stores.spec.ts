import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { KeyValueStore } from './key-value-store';
import { ProtectedStore } from './protected-store';

// The first test, since the plug-in is loaded with the first calls.
it('keeps everything in one place, however many ask at the start', async () => {
  const store = TestBed.inject(KeyValueStore);
  await Promise.all([store.get('settings'), store.get('log'), store.get('devices')]);
  await store.set('key', 1);
  expect(Object.keys(localStorage).filter((key) => key.endsWith('key'))).toEqual(['tavendo.key']);
});

it('gives back what was stored, and tells nothing from null, false, 0 and the empty text', async () => {
  const store = TestBed.inject(KeyValueStore);
  for (const value of [{ a: [1, 'ü'], b: { c: false } }, null, false, 0, '']) {
    await store.set('key', value);
    expect(await store.get('key')).toEqual(value);
  }
  await store.remove('key');
  expect(await store.get('key')).toBeUndefined();
  expect(await TestBed.inject(ProtectedStore).get('never stored')).toBeUndefined();
});

it('forgets all that belongs together, and nothing else', async () => {
  const store = TestBed.inject(KeyValueStore);
  await Promise.all(['group.1', 'group.2', 'groups'].map((key) => store.set(key, 1)));
  await store.removeAll('group.');
  expect(await Promise.all(['group.1', 'group.2', 'groups'].map((key) => store.get(key)))).toEqual([
    undefined,
    undefined,
    1,
  ]);
});

it('fails when the storage is full', async () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await expect(TestBed.inject(KeyValueStore).set('key', 1)).rejects.toMatchObject({ kind: 'failed' });
  full.mockRestore();
});
