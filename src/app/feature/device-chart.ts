import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { Alerts } from '@app/services/alerts';
import { Loader } from '@app/services/loader';
import { SettingsProvider } from '@app/services/settings';
import type { TabState } from '@app/widgets/tab-views';
import { DeviceChartPage } from '@features/logbook/pages';
import { from } from 'rxjs';
import type { SavedAlong } from './device-record-editor';
import type { ResourceKindName } from './resource-lists';

/** The editor of the settings beside the chart, which saves both. */
export interface ChartedEditor {
  readonly known: Signal<boolean>;
  readonly rows: Signal<readonly unknown[]>;
  readonly savable: Signal<boolean>;
  saveAlong(other: SavedAlong): void;
  writePage(): void;
}

/** A tab with what the thing has recorded whose settings stand in the others. It is loaded when it is first chosen. */
@Component({
  selector: 'app-device-chart',
  imports: [NgComponentOutlet],
  template: `
    @if (view(); as view) {
      <ng-container *ngComponentOutlet="view; inputs: inputs()" />
    }
  `,
  styles: ':host { display: contents; }',
})
export class DeviceChart {
  readonly editor = input.required<ChartedEditor>();
  readonly kind = input.required<ResourceKindName>();
  /** Without it the chart is about all of this kind, and people choose from them. */
  readonly index = input<number>();

  protected readonly view = toSignal(from(inject(Loader).load(DeviceChartPage)));
  protected readonly inputs = computed(() => ({ editor: this.editor(), kind: this.kind(), index: this.index() }));
}

/** Made in a field: the marks of this tab. What is recorded lies in the cloud, so that it can't be shown without. */
export function chartState(editor: { readonly changedAlong: Signal<boolean> }): Signal<TabState> {
  const { usesCloud } = inject(SettingsProvider);
  const [alerts, translate] = [inject(Alerts), inject(TranslateService)];
  const explain = () => {
    const message = translate.instant('APP.MYQUARV_INACTIVE_MESSAGE');
    return alerts.open({ header: translate.instant('GRAPH.TITLE'), message }).answer;
  };
  return computed(() =>
    usesCloud()
      ? { icon: 'time-outline', changed: editor.changedAlong() }
      : { icon: 'information-circle', instead: explain },
  );
}
