import { all } from '@app/feature/bound-rows';
import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { sensorsOf } from '@features/sensors/sensor.provider';
import { map, type Observable, switchMap } from 'rxjs';
import { CONTROL_PAD, CONTROL_PAD_RANGES, CONTROL_PAD_STEPS, type QuarvControlPadPara } from './control-pad-codes';
import { type SensorRange, unreadRange } from './sensor-range';

/** The control pad, which shows the curves of the controller's sensors. */
class ControlPad extends DeviceResources<QuarvControlPadPara> {
  private readonly ranges = new DeviceResources(this.device, CONTROL_PAD_RANGES);

  constructor(device: QuarvDevice) {
    super(device, CONTROL_PAD);
  }

  override read(one: Listed<QuarvControlPadPara>, extent: Extent, age?: Age): Observable<QuarvControlPadPara> {
    return super
      .read(one, extent, age)
      .pipe(switchMap((pad) => this.readRanges(age).pipe(map((SensorRanges) => ({ ...pad, SensorRanges })))));
  }

  override write(pad: QuarvControlPadPara, changes: Partial<QuarvControlPadPara>): Observable<true> {
    const { SensorRanges = [], ...settings } = changes;
    const edits = SensorRanges.flatMap(({ resourceIndex, TouchMin, TouchMax }) => {
      const stored = pad.SensorRanges.find((range) => range.resourceIndex === resourceIndex);
      const isEdited = stored && (stored.TouchMin !== TouchMin || stored.TouchMax !== TouchMax);
      return isEdited ? [this.ranges.write(stored, { TouchMin, TouchMax })] : [];
    });
    return super.write(pad, settings).pipe(
      switchMap(() => all(edits)),
      map(() => true as const),
    );
  }

  /** Old firmware keeps none, and a sensor whose range the device refuses is left out. */
  private readRanges(age?: Age): Observable<readonly SensorRange[]> {
    const read = (range: SensorRange) => this.ranges.read(range, 'all', age);
    return sensorsOf(this.device)
      .installed()
      .pipe(
        switchMap((sensors) => all(sensors.map((one) => read(unreadRange(this.device, one, CONTROL_PAD_STEPS))))),
        map((ranges) => ranges.filter(({ TouchMax }) => TouchMax !== null)),
      );
  }
}

export const controlPadOf = (device: QuarvDevice) => new ControlPad(device);
