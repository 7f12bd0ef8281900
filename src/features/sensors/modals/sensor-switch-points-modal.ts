import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { toShown } from '@app/forms/unit';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { ModalFrame } from '@app/widgets/modal-frame';
import { nominalUnit } from '../sensor-display';
import { EMPTY_SENSOR } from '../sensor-model';
import { switchPoints } from '../switch-points';

/** At which readings the sockets switch that follow a sensor, with its settings as they are being edited. */
@Component({
  selector: 'app-sensor-switch-points-modal',
  imports: [LocaleNumberPipe, ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame action="" [heading]="'SENSORS.VIEW_DETAILS.MODAL_SWITCH_POINTS.TITLE' | translate">
      <div class="page">
        <p>{{ 'SENSORS.VIEW_DETAILS.MODAL_SWITCH_POINTS.INFO' | translate }}</p>
        <div class="group">
          <table>
            <thead>
              <tr>
                <td></td>
                <th scope="col">{{ 'SENSORS.VIEW_DETAILS.MODAL_SWITCH_POINTS.LOWER_SWITCHPOINT' | translate }}</th>
                <th scope="col">{{ 'SENSORS.VIEW_DETAILS.MODAL_SWITCH_POINTS.UPPER_SWITCHPOINT' | translate }}</th>
              </tr>
            </thead>
            <tbody>
              @for (row of rows(); track row.text) {
                <tr>
                  <th scope="row">{{ row.text | translate }}</th>
                  @for (value of row.values; track $index) {
                    <td>
                      <span class="figure">{{ value | localeNumber: unit().decimals }}</span>&nbsp;<span class="unit">{{
                        unit().text
                      }}</span>
                    </td>
                  }
                </tr>
              }
            </tbody>
          </table>
        </div>
      </div>
    </app-modal-frame>
  `,
  styles: `
    table {
      width: 100%;
      border-collapse: collapse;
    }
    th,
    td {
      height: var(--app-touch);
      padding: 4px var(--app-pad) 4px 0;
      font-weight: 400;
      text-align: end;
    }
    th:first-child {
      width: 40%;
      padding-inline-start: var(--app-pad);
      text-align: start;
    }
    thead th {
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
    tbody tr {
      border-top: 1px solid var(--app-line);
    }
    /* As in all groups, large letters have a name stand above its values. */
    @container (width < 18rem) {
      tr {
        display: flex;
        flex-wrap: wrap;
      }
      th:first-child {
        flex: 1 0 100%;
      }
      td:not(:first-child),
      thead th {
        flex: 1;
      }
    }
  `,
})
export class SensorSwitchPointsModal {
  readonly sensor = input(EMPTY_SENSOR);

  protected readonly unit = computed(() => nominalUnit(this.sensor()));
  protected readonly rows = computed(() =>
    switchPoints(this.sensor()).map(({ text, lower, upper }) => ({
      text,
      values: [lower, upper].map((value) => toShown(value, this.unit())),
    })),
  );
}
