import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RowGroup, ToggleRow, ValueRow } from '@app/forms';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import type { Status } from '../analyser-model';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { AnalyserStatus } from './analyser-status';

/**
 * The head of an analyser's page: the measured values, how the analyser is, and whether it is on. Rows marked `state` or `setting`
 * stand with their kin.
 */
@Component({
  selector: 'app-analyser-head',
  imports: [AnalyserStatus, LocaleDateFormatPipe, RowGroup, ToggleRow, TranslatePipe, ValueRow],
  template: `
    <app-row-group>
      <ng-content />
      <div class="row">
        <span class="name">{{ 'WARDEN.GENERAL.STATUS' | translate }}</span>
        <app-analyser-status class="figure" [class.quiet]="!status()?.isTrouble" [status]="status()" [more]="more()" />
      </div>
      <app-value-row
        label="WARDEN.GENERAL.LAST_MEASUREMENT"
        [value]="(measuredAt() | localeDateFormat: 'lll') || '---'"
      />
      <ng-content select="[state]" />
      <app-toggle-row data-tour="enabled" [label]="enabled()" [field]="form.enabled" [mayChange]="mayEnable()" />
      <app-toggle-row
        data-tour="recording"
        label="WARDEN.GENERAL.RECORD_MEASUREMENT"
        [field]="form.recordMeasurement"
      />
      <ng-content select="[setting]" />
    </app-row-group>
  `,
  styles: `
    /* A long status leaves it its room. */
    .name {
      overflow-wrap: break-word;
    }
  `,
})
export class AnalyserHead {
  readonly status = input.required<Status | undefined>();
  /** A text that follows it. */
  readonly more = input('');
  /** The label of its switch. */
  readonly enabled = input.required<string>();
  readonly mayEnable = input<(on: boolean) => Promise<boolean>>();
  private readonly tabs = inject(AnalyserTabsProvider);
  protected readonly form = this.tabs.settings;
  protected readonly measuredAt = computed(() => this.tabs.copy().lastMeasTime);
}
