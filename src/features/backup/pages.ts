import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

/** With the input `Mode` it begins with a backup, 0, or a restore, 1, and doesn't ask which. */
export const BackupAndRestoreWizardModal = page('page-backup-restore-wizard', () =>
  import('./wizard/backup-restore-wizard').then((m) => m.BackupAndRestoreWizardPage),
);
