import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

/** With the input `Mode` it begins with that, and doesn't ask what to do. */
export const BackupAndRestoreWizardModal = page('page-backup-restore-wizard', () =>
  import('./wizard/backup-restore-wizard').then((m) => m.BackupAndRestoreWizardPage),
);
