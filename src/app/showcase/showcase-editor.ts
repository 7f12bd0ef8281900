import { Injectable } from '@angular/core';
import { maxLength, required, schema } from '@angular/forms/signals';
import { editableIf, RecordEditor, wholeNumber, within, withinTimes, type TimeLimits } from '@app/forms';

interface Sample {
  enabled: boolean;
  reading: number | null;
  unit: string;
  description: string;
  password: string;
  nominalValue: number | null;
  hysteresis: number | null;
  zero: number | null;
  none: number | null;
  feeders: number[];
  range: number;
  source: number;
  night: boolean;
  nightStart: string;
  pulse: string;
  off: number | null;
  offText: string;
  offChoice: string;
  offTime: string;
}

const sample: Sample = {
  enabled: true,
  reading: 25.4,
  unit: '°C',
  description: 'Display tank',
  password: 'secret',
  nominalValue: 25.5,
  hysteresis: 2.4,
  zero: 0,
  none: null,
  feeders: [1, 3],
  range: 1,
  source: 19,
  night: false,
  nightStart: '2027-01-01T21:00:00+01:00',
  pulse: '2027-01-01T00:00:00+01:00',
  off: 12,
  offText: 'Refill pump of the quarantine tank',
  offChoice: '°C',
  offTime: '2027-01-01T06:30:00+01:00',
};

const pulse = (): TimeLimits => ({ min: '00:00:05', max: '01:00:00' });
const never = () => false;

/** A record with values inside and outside their limits, whose reading moves like a real one. */
@Injectable()
export class ShowcaseEditor extends RecordEditor<Sample> {
  readonly settings = this.formFor(
    schema<Sample>((row) => {
      required(row.description);
      maxLength(row.description, () => 32);
      within(row.nominalValue, () => ({ min: 10, max: 40, step: 0.1 }));
      within(row.zero, () => ({ min: 0, max: 10 }));
      wholeNumber(row.zero);
      editableIf(row, ({ night }) => night, [row.nightStart]);
      editableIf(row, never, [row.off, row.offText, row.offChoice, row.offTime]);
    }),
  );

  /** The rows that are out of their limits as they were read: they block no save of the others. */
  readonly broken = this.formFor(
    schema<Sample>((row) => {
      within(row.hysteresis, () => ({ min: 0.05, max: 2, step: 0.05 }));
      within(row.none, () => ({ min: 1, max: 60 }));
      withinTimes(row.pulse, pulse);
    }),
  );

  constructor() {
    super(sample);
    this.load(sample);
  }

  moveReading(): void {
    this.merge({ reading: 25 + Math.round(Math.random() * 10) / 10 });
  }

  save(): void {
    this.load(this.copy());
  }
}
