import { page } from '@app/navigation/page';

export const AlertsModal = page('alerts-modal', () => import('./alerts/alerts-modal').then((m) => m.AlertsModalPage));
export const AppHelpPage = page('app-help', () => import('./help/app-help-page').then((m) => m.AppHelpPage));
export const InitialSetupWizardModal = page('initial-setup-wizard', () =>
  import('./setup/initial-setup-wizard').then((m) => m.InitialSetupWizardPage),
);
export const ReleaseNotesModal = page('release-notes-modal', () =>
  import('./help/release-notes-modal').then((m) => m.ReleaseNotesModalPage),
);

export const DebugPage = page('page-debug', () => import('./errors/debug-page').then((m) => m.DebugPage));
export const CrashReportModal = page('error-modal', () =>
  import('./errors/crash-report-modal').then((m) => m.CrashReportModalPage),
);
