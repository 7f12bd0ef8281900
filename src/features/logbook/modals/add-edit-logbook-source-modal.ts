import { Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { form, maxLength, required, schema } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  ColorRow,
  CommentRow,
  DateRow,
  editableIf,
  limitsOf,
  NumberRow,
  RowGroup,
  SelectRow,
  shownIf,
  TextRow,
  TimeRow,
  ToggleRow,
  ValueRow,
  wholeNumber,
  within,
  withinDates,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { EntryFrame } from '@app/widgets/entry-frame';
import { DeviceTime } from '@core/model/device-time';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { getCategoryType, LogbookCategoryTypes, MEASUREMENT_VALUE } from '../category-types';
import { CATEGORY_COLORS } from '../category-colors';
import { type CategoryEdit, categoryOfEdit, editOf, remindsAlways } from '../category-edit';
import { type LogbookCategory, NEW_CATEGORY } from '../logbook-model';
import { MeasuringChoices, OTHER } from '../measuring-choices';

const DAY = 86_400;

/** Adds a category, or edits or deletes one. */
@Component({
  selector: 'app-add-edit-logbook-source-modal',
  imports: [
    ColorRow,
    CommentRow,
    DateRow,
    EntryFrame,
    NumberRow,
    RowGroup,
    SelectRow,
    TextRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
  ],
  templateUrl: './add-edit-logbook-source-modal.html',
})
export class AddEditLogbookSourceModalPage {
  declare readonly result?: LogbookCategory | 'deleted';
  /** None for a new one. */
  readonly category = input<LogbookCategory>();
  /** Opened by the guided tour, with an example that shows all there is. */
  readonly intro = input(false);

  protected readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  private readonly numbers = inject(LocaleNumberPipe);
  private readonly device = inject(DEVICE);
  private readonly limits = getValidationParas(this.device).logbook;
  private readonly measuring = new MeasuringChoices();
  protected readonly colors = CATEGORY_COLORS;

  private readonly edit = linkedSignal<CategoryEdit>(() => {
    const category = this.category() ?? NEW_CATEGORY;
    const isIntro = this.intro();
    const tomorrow = DeviceTime.unixToIso8601(Date.now() / 1000 + DAY, this.device?.utcOffsetInSeconds ?? 0);
    // While people type, other parts of the app load their texts. The names that are proposed don't begin anew with them.
    return untracked(() => {
      const edit = editOf(category, this.measuring, tomorrow);
      return isIntro ? this.withType({ ...edit, SensorType: MEASUREMENT_VALUE }) : edit;
    });
  });
  protected readonly parts = computed(() => getCategoryType(this.edit().SensorType).CategoryComponents);

  protected readonly types = LogbookCategoryTypes.filter(({ Visible }) => Visible).map(({ ID, key }) => ({
    value: ID,
    text: `LOGBOOK.CATEGORY_TYPES.${key}`,
  }));
  protected readonly parameters = this.measuring.parameters;
  protected readonly units = computed(() => this.measuring.unitsOf(this.edit().parameter));
  protected readonly precisions = this.precisionChoices();
  protected readonly repeatUnits = (['days', 'weeks', 'months', 'years'] as const).map((value) => ({
    value,
    text: `LOGBOOK.MODAL_ADD_EDIT_SOURCE.REPEAT_UNITS.${value.toUpperCase()}`,
  }));
  protected readonly preview = computed(() =>
    `${this.numbers.transform(1.23456789, this.edit().precision)} ${this.unit()}`.trim(),
  );
  private readonly unit = computed(() => {
    const { unit, ownUnit } = this.edit();
    return unit === OTHER ? ownUnit : unit;
  });

  protected readonly form = form(
    this.edit,
    schema((row) => {
      const { limits } = this;
      const isNew = () => !this.category();
      const reminds = ({ reminds }: CategoryEdit) => reminds;
      editableIf(row, isNew, [row.SensorType, row.precision]);
      shownIf(row, () => !!this.parts().DefaultMeasurementParameters, [row.parameter]);
      shownIf(row, ({ parameter }) => !this.parts().DefaultMeasurementParameters || parameter === OTHER, [row.name]);
      shownIf(row, () => !!this.parts().MeasurementValues, [row.unit, row.precision]);
      shownIf(row, ({ unit }) => !!this.parts().MeasurementValues && unit === OTHER, [row.ownUnit]);
      shownIf(row, () => !!this.parts().EnableReminder, [row.reminds]);
      shownIf(row, reminds, [row.next, row.repeats]);
      shownIf(row, ({ reminds, repeats }) => reminds && repeats, [row.repeat, row.repeatUnit]);
      required(row.name);
      maxLength(row.name, limits.sourceNameMaxLength);
      maxLength(row.ownUnit, limits.sourceUnitMaxLength);
      maxLength(row.comment, limits.sourceCommentMaxLength);
      withinDates(row.next, () => ({ min: limits.reminderMin.slice(0, 10), max: limits.reminderMax.slice(0, 10) }));
      within(row.repeat, () => limitsOf(limits, 'reminderRepeat'));
      wholeNumber(row.repeat);
    }),
  );
  protected readonly ready = computed(() => (this.form().dirty() || this.intro()) && this.form().valid());

  /** What another type, parameter or unit brings along takes the place of what was chosen before. */
  protected readonly changeType = async (SensorType: number) => {
    this.edit.update((edit) => this.withType({ ...edit, SensorType }));
    return true;
  };
  protected readonly changeParameter = async (parameter: string) => {
    this.edit.update((edit) => ({ ...edit, ...this.measuring.withParameter(parameter) }));
    return true;
  };

  protected save(): void {
    if (!this.ready()) return;
    void this.modals.close(categoryOfEdit(this.edit(), this.category() ?? NEW_CATEGORY, this.unit()));
  }

  private withType(edit: CategoryEdit): CategoryEdit {
    const { DefaultMeasurementParameters } = getCategoryType(edit.SensorType).CategoryComponents;
    const measured = DefaultMeasurementParameters ? this.measuring.withParameter() : { name: '' };
    return { ...edit, ...measured, reminds: remindsAlways(edit.SensorType) };
  }

  private precisionChoices() {
    const { sourcePrecisionMin, sourcePrecisionMax, eventValueMin, eventValueMax } = this.limits;
    const range: string = this.translate.instant('LOGBOOK.MODAL_ADD_EDIT_SOURCE.RANGE');
    return Array.from({ length: sourcePrecisionMax - sourcePrecisionMin + 1 }, (_, i) => {
      const value = sourcePrecisionMin + i;
      const [min, max] = [eventValueMin, eventValueMax].map((limit) =>
        this.numbers.transform(limit / 10 ** value, '1.0-9'),
      );
      // Large letters leave no room for both in a line.
      return { value, text: `${value} (${range} ${min}...\u200b${max})` };
    });
  }
}
