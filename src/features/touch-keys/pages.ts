import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const CapTouchCalibrationPage = page('cap-touch-calibration', () =>
  import('./pages/cap-touch-calibration').then((m) => m.CapTouchCalibrationPage),
);
