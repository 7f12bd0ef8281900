import { type FieldTree, schema, type SchemaPath } from '@angular/forms/signals';
import type { Resources } from '@app/feature/device-resources';
import { ModalRecordEditor } from '@app/feature/modal-record-editor';
import { editableIf, shownIf, wholeNumber, within } from '@app/forms';
import type { ConfigForm, ConfigRecord } from './config-form';

/** The settings of a bus device, by the rules that stand in the rows of its form. */
export class ConfigEditor extends ModalRecordEditor<ConfigRecord> {
  readonly form: FieldTree<ConfigRecord>;

  constructor(
    private readonly config: ConfigForm,
    resources: Resources<ConfigRecord>,
  ) {
    super(() => resources);
    const rules = schema<ConfigRecord>((record) => {
      for (const { field, limits, shownIf: isShown, isFixed } of config.groups.flatMap(({ rows }) => rows)) {
        const row = (record as unknown as Record<string, SchemaPath<number | null>>)[field]!;
        // What the device hasn't told would be overwritten unseen.
        editableIf(record, () => !isFixed && this.stored[field] !== null, [row]);
        if (isShown) shownIf(record, isShown, [row]);
        if (!limits) continue;
        within(row, () => limits(this.copy()));
        wholeNumber(row);
      }
    });
    this.form = this.formFor(rules);
    this.open();
  }

  /** Once people have left a row that they have changed. Before, a number may be half typed. */
  settle(field: string): void {
    const row = this.form[field]!();
    if (row.dirty() && row.valid()) this.copy.update((copy) => this.config.settle?.(copy, field) ?? copy);
  }
}
