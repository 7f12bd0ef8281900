export { RecordEditor } from './record-editor';
export { NumberRow, SelectRow, TextRow, TimeRow, ToggleRow, ValueRow, type Choice, type Unit } from './rows';
export { editableIf, shownIf, within, type Limits } from './rules';
export { SettingsForm } from './settings-form';
export { WriteAccess } from './write-access';
