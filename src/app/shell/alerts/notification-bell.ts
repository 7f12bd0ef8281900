import { Injectable, computed, inject } from '@angular/core';
import { Modals } from '@app/navigation/modals';
import { LoggingProvider } from '@app/services/logging';
import type { Bell } from '@app/widgets/header-tools';
import { AlertsModal } from '../pages';
import { AlarmProvider } from './alarm-provider';
import { ALERT_COLORS } from './app-alert';

/** The bell in the header of every page: how many alerts there are, and how bad the worst one is. */
@Injectable({ providedIn: 'root' })
export class NotificationBell implements Bell {
  private readonly alerts = inject(AlarmProvider).alerts;
  private readonly modals = inject(Modals);
  private readonly logging = inject(LoggingProvider);

  readonly name = 'ALERTS.TITLE';
  readonly count = computed(() => this.alerts().length);
  readonly state = computed(
    () => ALERT_COLORS.find((color) => this.alerts().some((alert) => alert.color === color)) ?? 'info',
  );

  readonly open = (): void => {
    this.logging.log('userActions', 'notifications icon clicked');
    void this.modals.open(AlertsModal);
  };
}
