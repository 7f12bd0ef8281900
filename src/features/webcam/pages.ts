/*
 * Names the pages of this feature and ties them to its texts.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

/**
 * The import runs only when the function is called. That also lets the modals import this module,
 * though it leads to them.
 */
export const WebcamPage = page('webcam', () => import('./pages/webcam').then((m) => m.WebcamPage));
export const ImgVideoModal = page('img-video-modal', () =>
  import('./modals/img-video-modal').then((m) => m.ImgVideoModalPage),
);
export const AddEditWebcamModal = page('add-edit-webcam-modal', () =>
  import('./modals/add-edit-webcam-modal').then((m) => m.AddEditWebcamModalPage),
);
export const AddWebcamWizardModal = page('add-webcam-wizard', () =>
  import('./modals/add-webcam-wizard').then((m) => m.AddWebcamWizardPage),
);
