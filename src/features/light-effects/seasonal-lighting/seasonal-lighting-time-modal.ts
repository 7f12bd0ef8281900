import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, schema, validate } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { DateRow, limitsOf, RowGroup, SliderRow, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { EntryFrame } from '@app/widgets/entry-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { dayOfText, type SeasonalLightingPoint, textOfDay, today } from './season';

const TEXTS = 'SEASONAL_LIGHTING.VIEW_DETAILS.MODAL_ADD_EDIT';

interface PointEdit {
  date: string;
  brightness: number | null;
  sunDuration: number | null;
}

/** Adds a point to the year, or edits or deletes one. Ends with what takes its place: nothing for a deleted one. */
@Component({
  selector: 'app-seasonal-lighting-time-modal',
  imports: [DateRow, EntryFrame, IonIcon, RowGroup, SliderRow, TranslatePipe],
  template: `
    <app-entry-frame
      [texts]="TEXTS"
      [isNew]="isNew()"
      [ready]="form().valid() && (form().dirty() || (isNew() && !!point()))"
      (done)="modals.close([edited()])"
      (deleted)="modals.close([])"
    >
      <div class="page">
        <app-row-group>
          <app-date-row format="MM-DD" [label]="TEXTS + '.DAY'" [field]="form.date" />
          <app-slider-row light label="SEASONAL_LIGHTING.CHART.BRIGHTNESS_TITLE" unit="%" [field]="form.brightness" />
          <app-slider-row label="SEASONAL_LIGHTING.CHART.SUNDURATION_TITLE" unit="%" [field]="form.sunDuration" />
        </app-row-group>
        @if (form.date().invalid()) {
          <p role="alert" class="note warning">
            <ion-icon name="warning" aria-hidden="true" />
            {{ TEXTS + '.DAY_TAKEN' | translate }}
          </p>
        }
      </div>
    </app-entry-frame>
  `,
  host: { class: 'sheet' },
})
export class SeasonalLightingTimeModalPage {
  declare readonly result?: readonly SeasonalLightingPoint[];
  readonly isNew = input(true);
  /** Of a new one what is proposed. */
  readonly point = input<SeasonalLightingPoint>();
  /** The days that have a point already. */
  readonly taken = input<readonly number[]>([]);

  protected readonly TEXTS = TEXTS;
  protected readonly modals = inject(Modals);
  private readonly limits = getValidationParas(inject(DEVICE)).seasonalLighting;

  private readonly edit = linkedSignal<PointEdit>(() => {
    const { day = today(), brightness = 0, sunDuration = 0 } = this.point() ?? {};
    return { date: textOfDay(day), brightness, sunDuration };
  });
  protected readonly form = form(
    this.edit,
    schema((row) => {
      validate(row.date, ({ value }) => (this.taken().includes(dayOfText(value())) ? { kind: 'taken' } : undefined));
      within(row.brightness, () => limitsOf(this.limits, 'brightness'));
      within(row.sunDuration, () => limitsOf(this.limits, 'sunDuration'));
    }),
  );

  protected edited(): SeasonalLightingPoint {
    const { date, brightness, sunDuration } = this.edit();
    return { day: dayOfText(date), brightness: brightness ?? 0, sunDuration: sunDuration ?? 0 };
  }
}
