import type { Tour } from '@app/widgets/guided-tour';

const TEXTS = 'VORTECH_CONTROLLER.TOUR';

/** Shows how a new pump is added. */
export const EXTERNAL_PUMP_TOUR: Tour = {
  title: 'VORTECH_CONTROLLER.TITLE',
  steps: [
    { text: `${TEXTS}.INTRO` },
    { title: `${TEXTS}.ASSIGN_TITLE`, text: `${TEXTS}.ASSIGN_CONTENT1` },
    { title: `${TEXTS}.ASSIGN_TITLE`, text: `${TEXTS}.ASSIGN_CONTENT2`, at: 'pumps' },
    { title: `${TEXTS}.ASSIGN_TITLE`, text: `${TEXTS}.ASSIGN_CONTENT3`, at: 'assignBtn' },
    { title: `${TEXTS}.CONFIGURE_TITLE`, text: `${TEXTS}.CONFIGURE_CONTENT`, at: 'firstPump' },
    { title: `${TEXTS}.DELETE_TITLE`, text: `${TEXTS}.DELETE_CONTENT`, at: 'deleteBtn' },
    { title: `${TEXTS}.END_TITLE`, text: `${TEXTS}.END_CONTENT` },
  ],
};
