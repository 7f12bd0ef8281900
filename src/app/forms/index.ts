export { ChoiceRows } from './choice-rows';
export { NumberRow } from './number-row';
export { RecordEditor } from './record-editor';
export { RowGroup } from './row-group';
export {
  deviceText,
  editableIf,
  hostAddress,
  shownIf,
  wholeNumber,
  within,
  withinTimes,
  type Limits,
  type TimeLimits,
} from './rules';
export { SelectRow, type Choice } from './select-row';
export { SettingsForm } from './settings-form';
export { TextRow } from './text-row';
export { TimeRow } from './time-row';
export { ToggleRow } from './toggle-row';
export type { Unit } from './unit';
export { ValueRow } from './value-row';
export { WriteAccess } from './write-access';
export { WritePermissionRequired } from './write-permission-required';
