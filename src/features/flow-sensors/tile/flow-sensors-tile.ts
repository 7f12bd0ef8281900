/*
 * Draws the flow sensors on a dashboard tile and describes to the dashboard where their records
 * come from. The records arrive as an input, and the height of the tile decides between gauges and
 * plain lines. One test of whether the flow is too low serves both the warning icon in the lines
 * and the alarm of the tile, while the gauge gets the same limit as a colour threshold.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { toShown } from '@app/forms/unit';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { GaugeComponent } from '@app/widgets/gauge';
import type { FlowSensorPara } from '../flow-sensor-codes';
import { flowSensorsOf } from '../flow-sensor.provider';
import { flowUnit } from '../flow-unit';

/** The end of the scale of a sensor without a nominal flow. */
const MOST = 10_000;
/**
 * The element type of the array is plain string, so an unchecked index access may count as
 * undefined: hence the "!" where the colours are used.
 */
const [TOO_LOW, GOOD] = ['#E15959', '#AEE159'];

/**
 * An unknown flow is never too low, and without a threshold the limit is 0, which a flow of 0
 * doesn't fall below. With a threshold of 300, 299 is too low and 300 is not.
 */
const isTooLow = ({ actValue, alarmThreshold }: FlowSensorPara): boolean =>
  actValue !== null && actValue < (alarmThreshold ?? 0);

/** How much water flows: as gauges, or as a line each where there is only one row. */
@Component({
  selector: 'app-flow-sensors-tile',
  imports: [GaugeComponent, IonIcon, LocaleNumberPipe, TranslatePipe],
  template: `
    @for (sensor of records(); track sensor.resourceIndex) {
      @let name = sensor.description || ('FLOWSENSORS.FLOW_SENSOR' | translate) + ' ' + (sensor.resourceIndex + 1);
      @let unit = unitOf(sensor).text | translate;
      @if (isLow()) {
        <p>
          <span>{{ name }}</span>
          <strong>
            @if (isTooLow(sensor)) {
              <ion-icon name="warning" role="img" [attr.aria-label]="'SHARED.VERDICT.LOW' | translate" />
            }
            <span class="figure">{{ (shown(sensor) | localeNumber: 0) || '---' }}</span>
            <span class="unit">{{ unit }}</span>
          </strong>
        </p>
      } @else {
        <arc-gauge
          numberFormat="1.0-0"
          [max]="most(sensor)"
          [thresholds]="thresholds(sensor)"
          [label]="name"
          [value]="sensor.actValue ?? 0"
          [displayValue]="shown(sensor) ?? '---'"
          [append]="unit"
          [animate]="false"
        />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      grid-template-columns: 1fr 1fr;
      align-content: space-evenly;
      gap: var(--app-gap) var(--app-pad);
      padding-inline: var(--app-pad);
      --gauge-room: calc(50cqi - 1.5 * var(--app-pad));
    }
    arc-gauge {
      justify-self: center;
    }
    arc-gauge:only-child {
      grid-column: span 2;
    }
    p {
      display: grid;
      min-width: 0;
      margin: 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
    strong {
      display: flex;
      align-items: baseline;
      gap: 4px;
      color: var(--app-ink);
      font-size: var(--app-text-l);
    }
    ion-icon {
      align-self: center;
      color: var(--app-alarm);
    }
  `,
})
export class FlowSensorsTile {
  readonly records = input<readonly FlowSensorPara[]>([]);
  readonly size = input.required<TileInputs<FlowSensorPara>['size']>();
  /**
   * The second number of the size is the count of rows: a tile of one row has no room for gauges.
   */
  protected readonly isLow = computed(() => this.size()[1] === 1);
  protected readonly unitOf = flowUnit;

  // Flows are compared in litres, whatever the unit: so nothing depends on how they are rounded.

  protected readonly isTooLow = isTooLow;

  /**
   * Twice the nominal flow, so that the nominal one stands in the middle: 500 gives a scale up to
   * 1000. Null and 0 both come to 0 here and fall back to MOST.
   */
  protected readonly most = ({ nominalValue }: FlowSensorPara): number => 2 * (nominalValue ?? 0) || MOST;

  /**
   * Each key is the flow from which its colour holds: a threshold of 300 gives red from 0 and
   * green from 300, in line with isTooLow. Without a threshold, or with 0, the whole scale is
   * green.
   */
  protected readonly thresholds = ({ alarmThreshold }: FlowSensorPara): Record<string, string> =>
    alarmThreshold ? { 0: TOO_LOW!, [alarmThreshold]: GOOD! } : { 0: GOOD! };

  /**
   * An unknown flow stays null instead of becoming 0, so that the template can show dashes for it.
   */
  protected readonly shown = (sensor: FlowSensorPara): number | null =>
    sensor.actValue === null ? null : toShown(sensor.actValue, flowUnit(sensor));
}

export const flowSensorsTile: Tile<FlowSensorPara> = {
  view: FlowSensorsTile,
  source: {
    group: 3,
    every: 2000,
    resources: flowSensorsOf,
    noun: 'FLOWSENSORS.FLOW_SENSOR',
    isInAlarm: isTooLow,
    // A sensor whose nominal flow is null or 0 is marked as not visible.
    item: ({ description, nominalValue }) => ({ subName: description, visible: !!nominalValue }),
  },
};
