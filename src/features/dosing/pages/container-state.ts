import { Component, computed, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { PlaceholderPipe } from '@app/services/placeholder.pipe';
import { DosageTabsProvider } from '../dosage-tabs.provider';
import { containerAmounts, PumpLevel } from '../pump-level';

const TEXTS = 'DOSAGE.VIEW_SETTINGS';

/** The head of a pump's page: what its container holds, and for how long that lasts. It shows the device, and no edits. */
@Component({
  selector: 'app-container-state',
  imports: [PumpLevel, TranslatePipe],
  template: `
    <app-pump-level [pump]="stored()" />
    <p class="figure">
      {{ state() }}
      @if (stored().isRunning) {
        <span class="pill runs">{{ 'SHARED.RUNS' | translate }}</span>
      }
    </p>
    <p>{{ daily() }} {{ days() }}</p>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--app-pad);
    }
    p {
      margin: var(--app-gap) 0 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
      text-wrap: balance;
    }
    .figure {
      color: var(--app-ink);
      font-size: var(--app-text-l);
    }
  `,
})
export class ContainerState {
  private readonly tabs = inject(DosageTabsProvider);
  private readonly translate = inject(TranslateService);
  private readonly numbers = inject(LocaleNumberPipe);
  private readonly amount = containerAmounts();
  protected readonly stored = computed(() => this.tabs.stored);

  protected readonly state = computed(() => {
    const pump = this.stored();
    if (pump.fillLevelMonitoringDisabled) return this.translate.instant('DOSAGE.NOT_MONITORED');
    return this.filled(`${TEXTS}.FILL_STATE`, this.amount(pump, 'fillLevel'), this.amount(pump, 'capacity'));
  });
  protected readonly daily = computed(() => {
    const amount = this.numbers.transform(this.stored().dailyDosingAmount);
    return this.filled(`${TEXTS}.AVERAGE_DAILY_DOSING`, (amount || '---') + this.translate.instant('DOSAGE.UNIT.ML'));
  });
  /** Nothing for a pump that doses nothing, and for an empty container. */
  protected readonly days = computed(() => {
    const { dailyDosingAmount, lastForDays, fillLevelMonitoringDisabled } = this.stored();
    if (!dailyDosingAmount || !lastForDays || fillLevelMonitoringDisabled) return '';
    return this.filled(
      `${TEXTS}.DAYS_REMAINING.${lastForDays === 1 ? '=1' : 'other'}`,
      this.numbers.transform(lastForDays),
    );
  });

  /** The text with these in the place of its signs. */
  private filled(key: string, ...parts: string[]): string {
    return new PlaceholderPipe().transform(this.translate.instant(key), ...parts);
  }
}
