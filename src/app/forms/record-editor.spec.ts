import { TestBed } from '@angular/core/testing';
import { required, schema } from '@angular/forms/signals';
import { expect, it } from 'vitest';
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

it('blocks the save of all tabs for an invalid edit, not for a stored value', () => {
  const editor = edit({ hours: 10, speed: 99, plan: 1 });
  editor.plan.plan().controlValue.set(2);
  expect(editor.savable()).toBe(true);
  editor.details.hours().controlValue.set(11);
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

it('needs a text only while its row is enabled, by a stored value or by an edit, and writes no empty one', () => {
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

  editor.load({ on: false, start: '' });
  editor.tab.on().controlValue.set(true);
  expect(editor.savable()).toBe(false);
  editor.load({ on: true, start: '' });
  editor.tab.on().controlValue.set(true);
  expect(editor.savable()).toBe(true);
});
