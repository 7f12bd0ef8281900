import { NotSavedError } from '@core/link/errors';
import type { CommandKind } from '@core/link/request';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import type { QuarvDevice } from '@core/model/quarv-device';
import { defer, type Observable, of, switchMap } from 'rxjs';
import { boundRows, layoutsOf, loadLayouts, type Resource } from './bound-rows';
import type { CodeRow } from './code-row';

interface CommandPlace extends Pick<CodeRow<Resource>, 'code' | 'at' | 'plus'> {
  /** The device on the bus that takes the command. */
  readonly on?: MXBDeviceInfo;
}

/** Runs a command that has a code of its own for each resource: `commandTo(device, STATE, pump, 16)`. */
export const commandTo = (
  device: QuarvDevice,
  { on, ...place }: CommandPlace,
  resourceIndex: number,
  data: number,
  kind: CommandKind = 'start',
): Observable<true> =>
  defer(() => {
    const rows = [{ ...place, field: 'resourceIndex' } as const];
    // What is known already holds up no stop.
    return loadLayouts(device, layoutsOf(rows)).pipe(
      switchMap(() => (on ? device.checkBusDevice(on.deviceIndex ?? 0) : of(true))),
      switchMap(() => {
        const [code] = boundRows({ device, on }, rows, { resourceIndex });
        if (!code) throw new NotSavedError();
        return device.command(code.paras.Code, data, kind, on?.deviceIndex);
      }),
    );
  });
