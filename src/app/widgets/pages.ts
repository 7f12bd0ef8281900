import { page } from '@app/navigation/page';

export const AdvancedSelectModal = page('advanced-select-modal', () =>
  import('./advanced-select-modal').then((m) => m.AdvancedSelectModalPage),
);
export const WheelPickerModal = page('wheel-picker', () => import('./wheel-picker').then((m) => m.WheelPicker));
export const ColorPickerModal = page('color-picker-modal', () =>
  import('./color-picker-modal').then((m) => m.ColorPickerModalPage),
);
