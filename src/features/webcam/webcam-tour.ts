import type { Tour } from '@app/widgets/guided-tour';

const TEXTS = 'WEBCAM.TOUR';

export const WEBCAM_TOUR: Tour = {
  title: 'WEBCAM.TITLE',
  steps: [
    { text: `${TEXTS}.INTRO` },
    { title: `${TEXTS}.OVERVIEW_TITLE`, text: `${TEXTS}.OVERVIEW_CONTENT`, at: 'webcam' },
    { title: `${TEXTS}.ADD_WEBCAM_TITLE`, text: `${TEXTS}.ADD_WEBCAM`, at: 'webcam-add' },
    { text: `${TEXTS}.WEBINTERFACE`, at: 'webcam-webinterface' },
    { text: `${TEXTS}.SAVE`, at: 'save' },
    { text: `${TEXTS}.ADD_WEBCAM_AFTER_TOUR` },
  ],
};
