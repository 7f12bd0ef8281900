// @vitest-environment node
import type { Resource } from '@app/feature/bound-rows';
import * as simulated from '@simulator/features';
import { expect, it } from 'vitest';
import { breakEverywhere, type Save } from '../../tests/broken-saves';
import { RESOURCES } from '../../tests/resources';

/** Something else in every field that is a number, a text or a switch. */
function changed(record: Resource): Partial<Resource> {
  const other = (value: unknown) =>
    typeof value === 'boolean' ? !value : typeof value === 'number' ? Math.max(0, value ^ 1) : `${value}x`;
  const fields = Object.entries(record).filter(
    ([field, value]) =>
      field !== 'resourceIndex' && /boolean|number|string/.test(typeof value) && !/T\d\d:/.test(`${value}`),
  );
  return Object.fromEntries(fields.map(([field, value]) => [field, other(value)]));
}

/** They take few combinations, and are tried in `broken-saves.spec.ts`. */
const OTHERS = ['externalPumpsOf', 'dosingPumpsOf', 'sensorsOf'];

it.each(Object.entries(RESOURCES).filter(([name]) => !OTHERS.includes(name)))(
  '%s: a save of all that people may change arrives whole, or not at all',
  async (_, resourcesOf) => {
    const save = { resourcesOf, options: { features: Object.values(simulated) }, changes: changed, does: () => 0 };
    expect(await breakEverywhere(save as unknown as Save<Resource>)).toEqual([]);
  },
);
