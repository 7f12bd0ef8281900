import { commandTo } from '@app/feature/command-to';
import { DeviceResources } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concat, last, type Observable } from 'rxjs';
import { LEVEL_CONTROLS, LEVEL_INPUTS, MODE, STATE } from './level-codes';
import type { LevelControlPara } from './level-model';

const ALL_BUT_MODE = LEVEL_CONTROLS.rows.filter((row) => row !== MODE);

/** The level controls of a device. */
class LevelControls extends DeviceResources<LevelControlPara> {
  /** The mode comes last, and only when all else has arrived: with the wrong sensor, or for too long, it would flood the room. */
  override write(control: LevelControlPara, changes: Partial<LevelControlPara>): Observable<true> {
    return concat(...[ALL_BUT_MODE, [MODE]].map((rows) => this.writeRows(rows, control, changes))).pipe(last());
  }
}

export const levelControlsOf = (device: QuarvDevice) => new LevelControls(device, LEVEL_CONTROLS);
export const levelInputsOf = (device: QuarvDevice) => new DeviceResources(device, LEVEL_INPUTS);

/** For lists of other features. */
export const listedLevelControls: ResourceSource<LevelControlPara> = {
  resources: levelControlsOf,
  noun: 'LEVEL_CONTROLS.LEVEL_CONTROL',
};

/** Ends the alarm of a control, until its cause shows again. */
export const resetError = (device: QuarvDevice, index: number): Observable<true> =>
  commandTo(device, STATE, index, 0, 'repeat');

/** A stop that is lost would drain the tank. */
export const setAWCState = (device: QuarvDevice, index: number, start: boolean): Observable<true> =>
  device.invokeSpecialFunction(DEVICE_DEFS.SF_WATERCHANGE, start ? 1 : 0, index, 0, start ? 'start' : 'stop');
