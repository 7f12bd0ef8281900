import { TestBed } from '@angular/core/testing';
import { required, schema } from '@angular/forms/signals';
import { expect, it } from 'vitest';
import { changedFields } from './changed-fields';
import { editableIf, within } from './rules';
import { RecordEditor } from './record-editor';

interface Pump {
  hours: number | null;
  speed: number | null;
  plan: number | null;
}

class PumpEditor extends RecordEditor<Pump> {
  readonly details = this.formFor(schema((pump) => within(pump.speed, () => ({ min: 1, max: 10 }))));
  readonly plan = this.formFor(schema((pump) => within(pump.plan, () => ({ min: 1, max: 10 }))));
  constructor() {
    super({ hours: null, speed: null, plan: null });
  }
  override load = (pump: Pump) => super.load(pump);
  override merge = (live: Partial<Pump>) => super.merge(live);
  override changes = () => super.changes();
  protected changesOf = (groups: (keyof Pump)[][]) => super.changes(groups);
}

const edit = (pump: Pump) => {
  const editor = TestBed.runInInjectionContext(() => new PumpEditor());
  editor.load(pump);
  return editor;
};

it('merges live values without counting them as changes or touching an edit', () => {
  const editor = edit({ hours: 10, speed: 5, plan: 1 });
  editor.merge({ hours: 11 });
  expect([editor.copy().hours, editor.changed(), editor.changes()]).toEqual([11, false, {}]);

  editor.details.hours().controlValue.set(0);
  editor.merge({ hours: 12 });
  expect([editor.copy().hours, editor.changed(), editor.changes()]).toEqual([0, true, { hours: 0 }]);
});

it('blocks the save of the group for an invalid tab that was edited, not for a stored value', () => {
  const editor = edit({ hours: 10, speed: 99, plan: 1 });
  editor.plan.plan().controlValue.set(2);
  expect(editor.savable()).toBe(true);
  editor.details.speed().controlValue.set(98);
  expect(editor.savable()).toBe(false);
});

it('does not write what a row refused before it was disabled', () => {
  const editor = edit({ hours: 10, speed: 5, plan: 1 });
  editor.details.speed().controlValue.set(null);
  editor.details.hours().controlValue.set(0);
  expect(editor.changes()).toEqual({ hours: 0 });
});

it('writes the fields of a group together', () => {
  const stored = { alarm: true, alarmStops: false, speed: 5 };
  const copy = { ...stored, alarmStops: true };
  expect(changedFields(stored, copy, [['alarm', 'alarmStops']])).toEqual({ alarm: true, alarmStops: true });
});

it('does not write a required text that was emptied before its row was disabled', () => {
  interface Night {
    on: boolean;
    start: string;
  }
  class NightEditor extends RecordEditor<Night> {
    readonly tab = this.formFor(
      schema<Night>((night) => {
        required(night.start);
        editableIf(night, ({ on }) => on, [night.start]);
      }),
    );
    constructor() {
      super({ on: false, start: '' });
    }
    override load = (night: Night) => super.load(night);
    override changes = () => super.changes();
  }
  const editor = TestBed.runInInjectionContext(() => new NightEditor());
  editor.load({ on: true, start: '2027-01-01T21:00:00+01:00' });
  editor.tab.start().controlValue.set('');
  expect(editor.savable()).toBe(false);
  editor.tab.on().controlValue.set(false);
  expect([editor.savable(), editor.changes()]).toEqual([true, { on: false }]);
});

it('writes the stored value of a group member whose edit was refused', () => {
  class Grouped extends PumpEditor {
    written = () => this.changesOf([['speed', 'plan']]);
  }
  const editor = TestBed.runInInjectionContext(() => new Grouped());
  editor.load({ hours: 10, speed: 5, plan: 1 });
  editor.details.speed().controlValue.set(99);
  editor.plan.plan().controlValue.set(2);
  expect(editor.written()).toEqual({ speed: 5, plan: 2 });
});
