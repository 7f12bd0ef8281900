export { AddRow } from './add-row';
export { ChoiceRows } from './choice-rows';
export { ColorRow } from './color-row';
export { CommentRow } from './comment-row';
export { DateRow } from './date-row';
export { EntryRow } from './entry-row';
export { HoursRow } from './hours-row';
export { NumberRow } from './number-row';
export { PickRow } from './pick-row';
export { PlanRows } from './plan-rows';
export { ReadingRow } from './reading-row';
export { RecordEditor, type Told } from './record-editor';
export { RowGroup } from './row-group';
export {
  above,
  below,
  deviceText,
  differsFrom,
  editableIf,
  emailAddress,
  hostAddress,
  limitsOf,
  onStep,
  shownIf,
  wholeNumber,
  within,
  withinBytes,
  withinDates,
  withinTimes,
  type Limits,
  type TimeLimits,
} from './rules';
export { SaveFooter } from './save-footer';
export { SecretRow } from './secret-row';
export { SegmentRow } from './segment-row';
export { countedChoices, SelectRow, type Choice } from './select-row';
export { SettingsForm } from './settings-form';
export { SliderRow } from './slider-row';
export { TextRow } from './text-row';
export { TimeRow } from './time-row';
export { minutesOf, timeText } from './time-text';
export { ToggleRow } from './toggle-row';
export { decimalText, toShown, type Unit } from './unit';
export { UsedRow } from './used-row';
export { ValueRow } from './value-row';
export { WeekdaysRow } from './weekdays-row';
export { NO_DEVICE_NEEDED, WriteAccess } from './write-access';
export { WritePermissionRequired } from './write-permission-required';
