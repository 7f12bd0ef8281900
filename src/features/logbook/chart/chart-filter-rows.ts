/*
 * Draws the rows for choosing sources, comparisons and dates on a form that belongs to the caller,
 * so entries land in the caller's copy. The inline filter and the modal both show it. The row for
 * sources appears only when there are any.
 */
import { Component, computed, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DateRow, RowGroup, SelectRow } from '@app/forms';
import { AdvancedSelectComponent } from '@app/widgets/advanced-select';
import { LogbookCategoryTypes } from '../category-types';
import type { LogbookCategory } from '../logbook-model';
import type { ChartChoice, DateRange } from './chart-choice';

/** A choice as people enter it. */
export interface ChartFilterEdit extends DateRange, Omit<ChartChoice, 'period'> {}

/**
 * Tells the select which properties to read: an item goes to the group whose ID equals its
 * SensorType, so a category with SensorType 2 stands under MAINTENANCE.
 */
const FIELDS = {
  itemValueField: 'SourceID',
  itemTextField: 'SourceName',
  itemGroupField: 'SensorType',
  groupValueField: 'ID',
  groupTextField: 'Title',
};

/** What a chart shows, and from when to when. */
@Component({
  selector: 'app-chart-filter-rows',
  imports: [AdvancedSelectComponent, DateRow, FormField, RowGroup, SelectRow, TranslatePipe],
  template: `
    <app-row-group>
      @if (sources().length) {
        <app-select-row multiple label="SENSORS.TITLE" [field]="form().sources" [choices]="choices()" />
      }
      <advanced-select
        data-tour="chart-compare"
        [fields]="fields"
        [items]="compareItems()"
        [groups]="groups"
        [modalTitle]="compareText() | translate"
        [formField]="form().compares"
      />
      <app-date-row data-tour="chart-dates" label="LOGBOOK.VIEW_CHART.FROM" [field]="form().from" />
      <app-date-row label="LOGBOOK.VIEW_CHART.TO" [field]="form().to" />
    </app-row-group>
  `,
})
export class ChartFilterRows {
  readonly form = input.required<FieldTree<ChartFilterEdit>>();
  readonly compareItems = input.required<readonly LogbookCategory[]>();
  readonly sources = input.required<readonly LogbookCategory[]>();
  readonly compareText = input.required<string>();

  private readonly translate = inject(TranslateService);
  protected readonly fields = FIELDS;
  /**
   * Translated once, when the component is made. Visible isn't asked, so the device's own types
   * have a group too.
   */
  protected readonly groups = LogbookCategoryTypes.map(({ ID, key }) => ({
    ID,
    Title: this.translate.instant(`LOGBOOK.CATEGORY_TYPES_PLURAL.${key}`),
  }));
  /**
   * The value is the SourceID, so the form's sources hold IDs, not categories.
   */
  protected readonly choices = computed(() =>
    this.sources().map(({ SourceID, SourceName }) => ({ value: SourceID, text: SourceName })),
  );
}
