import { page } from '@app/navigation/page';

export const WheelPickerModal = page('wheel-picker', () => import('./wheel-picker').then((m) => m.WheelPicker));
