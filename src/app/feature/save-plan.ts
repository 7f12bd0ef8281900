import { type CodeRow, fieldsOf } from './code-row';

interface SavePlan<R> {
  /** The rows to write, in their order. */
  readonly written: readonly CodeRow<R>[];
  /** What their values depend on and the device measures. */
  readonly measured: readonly CodeRow<R>[];
  /** The user's changes, and the settings that their values depend on, as the user saw them. */
  readonly saved: Partial<R>;
}

export function planSave<R>(rows: readonly CodeRow<R>[], record: R, changes: Partial<R>): SavePlan<R> {
  const changed = rows.filter((row) => [...fieldsOf(row), ...(row.dependsOn ?? [])].some((field) => field in changes));
  const context = changed.flatMap(({ dependsOn = [] }) => dependsOn).filter((field) => !(field in changes));
  const holdsContext = (row: CodeRow<R>) => fieldsOf(row).some((field) => context.includes(field));
  const measured = rows.filter((row) => row.live && holdsContext(row));
  const settings = context.filter((field) => !measured.some((row) => fieldsOf(row).includes(field)));
  return {
    written: rows.filter(
      (row) => !measured.includes(row) && (row.always || changed.includes(row) || holdsContext(row)),
    ),
    measured,
    saved: { ...Object.fromEntries(settings.map((field) => [field, record[field]])), ...changes } as Partial<R>,
  };
}
