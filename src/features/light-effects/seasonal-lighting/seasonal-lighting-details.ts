import { Component, computed, inject, signal } from '@angular/core';
import { form, schema } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import {
  DateRow,
  limitsOf,
  PlanRows,
  RowGroup,
  SettingsForm,
  SliderRow,
  TimeRow,
  within,
  WritePermissionRequired,
} from '@app/forms';
import { AppLanguage } from '@app/services/app-language';
import { DEVICE } from '@app/services/current-device';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { dayOfText, fillYear, textOfDay } from './season';
import { SeasonalLightingTabsProvider } from './seasonal-lighting-tabs.provider';

interface Fill {
  date: string;
  brightness: number | null;
  sunDuration: number | null;
}

/** The year in numbers, and a means to fill it at once. */
@Component({
  selector: 'app-seasonal-lighting-details',
  imports: [
    DateRow,
    IonButton,
    PlanRows,
    RowGroup,
    SettingsForm,
    SliderRow,
    TimeRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  template: `
    <app-settings-form [known]="tabs.known()" [savable]="tabs.savable()" (save)="tabs.writePage()">
      <app-row-group>
        <app-time-row label="SEASONAL_LIGHTING.VIEW_DETAILS.NOON_TIME" [field]="tabs.details.noonTime" />
      </app-row-group>
      @if (rows(); as rows) {
        <div class="group-head">
          <h2>{{ 'SEASONAL_LIGHTING.VIEW_DETAILS.POINTS' | translate }}</h2>
        </div>
        <app-plan-rows
          emptyText="SEASONAL_LIGHTING.VIEW_DETAILS.EMPTY"
          [columns]="columns"
          [rows]="rows"
          [full]="tabs.isFull()"
          (add)="tabs.editPoint(tabs.details)"
          (edit)="tabs.editPoint(tabs.details, $event)"
        />
        <app-row-group heading="SEASONAL_LIGHTING.VIEW_DETAILS.AUTO_FILL">
          <app-date-row format="MM-DD" label="SEASONAL_LIGHTING.VIEW_DETAILS.AUTO_FILL_DATE" [field]="fill.date" />
          <app-slider-row
            light
            label="SEASONAL_LIGHTING.VIEW_DETAILS.AUTO_FILL_BRIGHTNESS"
            unit="%"
            [field]="fill.brightness"
          />
          <app-slider-row
            label="SEASONAL_LIGHTING.VIEW_DETAILS.AUTO_FILL_SUNDURATION"
            unit="%"
            [field]="fill.sunDuration"
          />
          <div>
            <ion-button expand="full" fill="clear" writePermissionRequired (click)="fillTableAutomatically()">
              {{ 'SEASONAL_LIGHTING.VIEW_DETAILS.BTN_AUTO_FILL' | translate }}
            </ion-button>
          </div>
        </app-row-group>
      }
    </app-settings-form>
  `,
  styles: `
    :host {
      display: contents;
    }
    ion-button {
      min-height: var(--app-row-height);
      margin: 0;
    }
  `,
})
export class SeasonalLightingDetails {
  protected readonly tabs = inject(SeasonalLightingTabsProvider);
  private readonly dates = new Intl.DateTimeFormat(inject(AppLanguage).namesLocale, {
    day: 'numeric',
    month: 'short',
    timeZone: 'UTC',
  });
  private readonly limits = getValidationParas(inject(DEVICE)).seasonalLighting;

  protected readonly columns = [
    'SEASONAL_LIGHTING.VIEW_DETAILS.MODAL_ADD_EDIT.DAY',
    'SEASONAL_LIGHTING.CHART.BRIGHTNESS_TITLE',
    'SEASONAL_LIGHTING.CHART.SUNDURATION_TITLE',
  ];
  protected readonly rows = computed(() =>
    this.tabs
      .points()
      ?.map(({ day, brightness, sunDuration }) => [
        this.dates.format(Date.parse(textOfDay(day))),
        `${brightness} %`,
        `${sunDuration} %`,
      ]),
  );

  private readonly choice = signal<Fill>({ date: '2001-06-21T00:00:00Z', brightness: 80, sunDuration: 80 });
  protected readonly fill = form(
    this.choice,
    schema((row) => {
      within(row.brightness, () => limitsOf(this.limits, 'brightness'));
      within(row.sunDuration, () => limitsOf(this.limits, 'sunDuration'));
    }),
  );

  protected fillTableAutomatically(): void {
    const { date, brightness, sunDuration } = this.choice();
    const brightest = { day: dayOfText(date), brightness: brightness ?? 0, sunDuration: sunDuration ?? 0 };
    this.tabs.setPoints(this.tabs.details, fillYear(brightest));
  }
}
