/*
 * Shows the switch and the two times of the night decrease as form rows. It keeps no state: the
 * rows bind to the form in StreamGroupTabsProvider, so a component above must provide that.
 */
import { Component, inject } from '@angular/core';
import { RowGroup, TimeRow, ToggleRow } from '@app/forms';
import { StreamGroupTabsProvider } from './stream-group-tabs.provider';

/** When the pumps of a group run with their values for the night. */
@Component({
  selector: 'app-nocturnal-decrease-settings',
  imports: [RowGroup, TimeRow, ToggleRow],
  template: `
    <app-row-group heading="STREAM_GROUPS.GROUPS.NOCTURNAL_DECREASE">
      <app-toggle-row label="STREAM_GROUPS.NOCTURNAL_DECREASE_ENABLED" [field]="group.NightDecActive" />
      <app-time-row label="STREAM_GROUPS.NOCTURNAL_DECREASE_START" [field]="group.NightDecStart" />
      <app-time-row label="STREAM_GROUPS.NOCTURNAL_DECREASE_END" [field]="group.NightDecEnd" />
    </app-row-group>
  `,
})
export class NocturnalDecreaseSettings {
  /**
   * The night fields lie beside `sets` in this form, so they belong to the group and not to one
   * interval.
   */
  protected readonly group = inject(StreamGroupTabsProvider).intervals;
}
