import type { PageLink } from '@app/feature/link-row';
import { isDosingPump, isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';

/** Where the system page leads, beside the firmware, which depends on how the device is reached. */
export const LINKS = {
  model: {
    page: 'page-change-lirraKQ-model-modal',
    text: 'SYSTEM.MODAL_CHANGE_LIRRAKQ_MODEL.TITLE',
    isModal: true,
  },
  pumps: {
    page: 'page-mxb-config-modal',
    text: 'SYSTEM.MXB.CONFIG_DODEV.TITLE',
    isModal: true,
    when: isDosingPump,
  },
  bus: {
    page: 'page-medrix-valbus',
    text: 'SYSTEM.BTN_MXB',
    when: (device) => supports(device, 'mxb', 'minFirmware'),
  },
  modules: { page: 'page-modules', text: 'SYSTEM.BTN_MODULES', when: isLargeController },
  backup: { page: 'page-backup-restore-wizard', text: 'SYSTEM.PARAMETER.BTN_LOADSAVE', isModal: true },
  console: {
    page: 'page-api-test',
    text: 'SYSTEM.BTN_API_TEST',
    when: (device) => supports(device, 'console', 'minFirmware'),
  },
} satisfies Record<string, PageLink>;
