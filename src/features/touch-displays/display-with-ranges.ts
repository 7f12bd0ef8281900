/*
 * Reads and writes a display together with its sensor ranges, which lie in a second table of the
 * same device. A read fetches the display first and then adds the ranges; a write sends the
 * settings first and then the ranges that differ.
 */
import { all, inTurn, type Resource } from '@app/feature/bound-rows';
import { type Age, DeviceResources, type Extent, type Listed, type Table } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { map, type Observable, switchMap } from 'rxjs';
import { type SensorRange, unreadRange } from './sensor-range';

export interface DisplayWithRanges extends Resource {
  /** In the order of the sensors. */
  readonly SensorRanges: readonly SensorRange[];
}

/** A display that shows the curves of the controller's sensors. Each has its range in a code of its own. */
export class DisplaysWithRanges<R extends DisplayWithRanges> extends DeviceResources<R> {
  private readonly ranges: DeviceResources<SensorRange>;

  constructor(device: QuarvDevice, table: Table<R>, ranges: Table<SensorRange>) {
    super(device, table);
    this.ranges = new DeviceResources(device, ranges);
  }

  override read(one: Listed<R>, extent: Extent, age?: Age): Observable<R> {
    return super
      .read(one, extent, age)
      .pipe(switchMap((display) => this.readRanges(age).pipe(map((SensorRanges) => ({ ...display, SensorRanges })))));
  }

  override write(display: R, changes: Partial<R>): Observable<true> {
    // The ranges are taken out here, since the display's own table is not what stores them.
    const { SensorRanges: edited = [], ...settings } = changes;
    // Compares by resourceIndex with the display as it was read. A range that is unknown there, or
    // has the same two ends, causes no write.
    const edits = edited.flatMap(({ resourceIndex, TouchMin, TouchMax }) => {
      const stored = display.SensorRanges.find((range) => range.resourceIndex === resourceIndex);
      const isEdited = stored && (stored.TouchMin !== TouchMin || stored.TouchMax !== TouchMax);
      return isEdited ? [this.ranges.write(stored, { TouchMin, TouchMax })] : [];
    });
    return super.write(display, settings as Partial<R>).pipe(
      switchMap(() => all(edits)),
      map(() => true as const),
    );
  }

  /** Old firmware keeps none, and a sensor whose range the display refuses is left out. */
  private readRanges(age?: Age): Observable<readonly SensorRange[]> {
    // Taken from the empty row of the table, so that units are worked out with the same number of
    // steps as the table has.
    const { steps } = this.ranges.empty;
    // The ends start as null, and a range whose upper end is still null after reading is dropped.
    return sensorsOf(this.device)
      .installed()
      .pipe(
        map((sensors) => sensors.map((one) => unreadRange(this.device, one, steps))),
        switchMap((ranges) => inTurn(ranges.map((range) => this.ranges.read(range, 'all', age)))),
        map((ranges) => ranges.filter(({ TouchMax }) => TouchMax !== null)),
      );
  }
}
