import { Component } from '@angular/core';
import { schema } from '@angular/forms/signals';
import {
  ColorRow,
  DateRow,
  editableIf,
  NumberRow,
  onStep,
  RecordEditor,
  RowGroup,
  SecretRow,
  SliderRow,
  TimeRow,
  within,
  withinDates,
  withinTimes,
} from '@app/forms';

const sample = {
  brightness: 455,
  darkening: 5,
  locked: 30,
  color: '#2889e9',
  start: '2027-01-31T12:00:00+01:00',
  end: '1999-12-31T12:00:00+01:00',
  day: '2027-03-01T00:00:00Z',
  wave: '2027-01-01T00:01:30Z',
  buffer: 4.005,
};

/** Values that a finger sets: on a slider, or from what a tap on the row opens. */
class PickedRowsEditor extends RecordEditor<typeof sample> {
  readonly form = this.formFor(
    schema<typeof sample>((row) => {
      const buffer = { min: 3.5, max: 7.5, step: 0.01 };
      const dates = { min: '2000-01-01', max: '2099-12-31' };
      within(row.brightness, () => ({ min: 0, max: 1000 }));
      within(row.darkening, () => ({ min: 10, max: 95 }));
      editableIf(row, () => false, [row.locked]);
      withinDates(row.start, () => dates);
      withinDates(row.end, () => dates);
      withinTimes(row.wave, () => ({ min: '00:00:05', max: '00:10:00' }));
      within(row.buffer, () => buffer);
      onStep(row.buffer, () => buffer);
    }),
  );

  constructor() {
    super(sample);
  }
}

@Component({
  selector: 'app-picked-rows-showcase',
  imports: [ColorRow, DateRow, NumberRow, RowGroup, SecretRow, SliderRow, TimeRow],
  template: `
    <app-row-group heading="Set by a finger">
      <app-slider-row
        light
        label="Brightness"
        [unit]="{ text: '%', factor: 0.1, decimals: 1 }"
        [field]="form.brightness"
      />
      <app-slider-row label="Darkening by clouds" unit="%" [field]="form.darkening" />
      <app-slider-row light label="Disabled" unit="%" [field]="form.locked" />
      <app-color-row label="Colour" [field]="form.color" />
      <app-date-row label="Start date" [field]="form.start" />
      <app-date-row label="End date" [field]="form.end" />
      <app-date-row label="Each year on" format="MM-DD" [field]="form.day" />
      <app-time-row label="Wave" format="mm:ss" [field]="form.wave" />
      <app-number-row label="Buffer solution" unit="pH" [field]="form.buffer" />
      <app-secret-row label="Security key" value="4711 0815" />
      <app-secret-row label="No key" [value]="null" />
    </app-row-group>
  `,
})
export class PickedRowsShowcase {
  protected readonly form = new PickedRowsEditor().form;
}
