/*
 * Lists the pumps assigned to a group with their limits and present power. The rows are joined
 * from three parts of the editor's copy: the assigned indexes set the order, `Pumps` gives the
 * settings and `states` the readings. Tapping a row or the button for assignments calls the
 * editor, whose changed copy then leads to new rows. A component above has to provide that editor.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { WritePermissionRequired } from '@app/forms';
import { getModelName } from './pump-codes';
import { StreamGroupTabsProvider } from './stream-group-tabs.provider';

/** The pumps of a group: how hard each one works, and within which limits. */
@Component({
  selector: 'app-pump-assignment',
  imports: [IonButton, IonIcon, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="group-head">
      <h2>{{ 'STREAM_GROUPS.GROUPS.PUMP_ASSIGNMENT' | translate }}</h2>
      <ion-button type="button" fill="clear" writePermissionRequired (click)="editor.assignPumps()">{{
        'STREAM_GROUPS.BTN_EDIT_ASSIGNMENTS' | translate
      }}</ion-button>
    </div>
    <div class="group">
      @for (row of rows(); track row.index) {
        <button
          type="button"
          class="row"
          writePermissionRequired
          [disabled]="!row.pump"
          (click)="row.pump && editor.editPump(row.pump)"
        >
          <span class="name">
            {{ 'STREAM_GROUPS.TABLE_PUMPS.INDEX' | translate }} {{ row.index + 1
            }}{{ row.model && ' (' + row.model + ')' }}
            @if (row.pump; as pump) {
              @if (pump.description) {
                <small>{{ pump.description }}</small>
              }
              <small>
                {{ 'STREAM_GROUPS.TABLE_PUMPS.MINIMUM' | translate }} {{ percent(pump.Min) }} ·
                {{ 'STREAM_GROUPS.TABLE_PUMPS.MAXIMUM' | translate }} {{ percent(pump.Max) }}
              </small>
            } @else {
              <small>{{ 'STREAM_GROUPS.NEW_ASSIGNED_PUMP' | translate }}</small>
            }
          </span>
          @if (row.pump) {
            <span class="figure">{{ percent(row.power) }}</span>
            <ion-icon name="chevron-forward" aria-hidden="true" />
          }
        </button>
      } @empty {
        <p>{{ 'STREAM_GROUPS.NO_PUMPS' | translate }}</p>
      }
    </div>
  `,
  styles: `
    ion-icon {
      margin-inline-start: var(--app-gap);
      color: var(--app-soft);
    }
  `,
})
export class PumpAssignment {
  protected readonly editor = inject(StreamGroupTabsProvider);
  /** A pump that has just got into the group has no settings here until it is saved. */
  protected readonly rows = computed(() => {
    // All three are read from one copy, so a row doesn't mix an older assignment with newer
    // settings.
    const { assigned, Pumps, states } = this.editor.copy();
    return assigned.map((index) => {
      // A pump without a state is still listed: its power becomes null and its model stays empty.
      const { power = null, info } = states[index] ?? {};
      // Searched by its index, since `Pumps` need not be in the order of the assignment. Where
      // nothing is found the row is disabled, as there is nothing to edit.
      const pump = Pumps.find(({ resourceIndex }) => resourceIndex === index);
      // The empty text for an unknown model also keeps the brackets around it out of the template.
      return { index, pump, power, model: info ? getModelName(info.Model) : '' };
    });
  });
  /**
   * Compares with null and not for truth, because a pump at rest has a power of 0 and should read
   * "0 %", not "---".
   */
  protected readonly percent = (value: number | null): string => (value === null ? '---' : `${value} %`);
}
