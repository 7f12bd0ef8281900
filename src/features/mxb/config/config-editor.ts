import { inject } from '@angular/core';
import { type FieldTree, schema, type SchemaPath } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { Resources } from '@app/feature/device-resources';
import { editableIf, shownIf, wholeNumber, within } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import type { ConfigForm, ConfigRecord } from './config-form';

/** The settings of a bus device while its modal edits them, by the rules that stand in the rows of its form. */
export class ConfigEditor extends DeviceRecordEditor<ConfigRecord> {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly overlays = inject(OverlaysProvider);
  readonly form: FieldTree<ConfigRecord>;

  constructor(
    private readonly config: ConfigForm,
    resources: Resources<ConfigRecord>,
  ) {
    super(resources);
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

  override WritePage(): void {
    const wasSavable = this.savable();
    super.WritePage();
    // Changed, and changed back.
    if (wasSavable && !this.changed()) {
      this.overlays.changesSavedToast();
      void this.modals.close();
    }
  }

  protected override givenUp(): void {
    void this.modals.close();
  }

  /** The controller has other sensors, sockets and pumps now. */
  protected override saved(): void {
    this.device.forgetValues();
    void this.modals.close();
  }
}
