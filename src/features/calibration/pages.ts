import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const CalibrationWizardModal = page('calibration-wizard', () =>
  import('./calibration-wizard').then((m) => m.CalibrationWizardPage),
);
