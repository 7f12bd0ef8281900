import { NotSavedError } from '@core/link/errors';
import type { CommandKind } from '@core/link/request';
import type { QuarvDevice } from '@core/model/quarv-device';
import { defer, type Observable, switchMap } from 'rxjs';
import { boundRows, layoutsOf, loadLayouts, type Resource } from './bound-rows';
import type { CodeRow } from './code-row';

/** Runs a command that has a code of its own for each resource: `commandTo(device, STATE, pump, 16)`. */
export const commandTo = (
  device: QuarvDevice,
  place: Pick<CodeRow<Resource>, 'code' | 'at' | 'plus'>,
  resourceIndex: number,
  data: number,
  kind: CommandKind = 'start',
): Observable<true> =>
  defer(() => {
    const rows = [{ ...place, field: 'resourceIndex' } as const];
    // What is known already holds up no stop.
    return loadLayouts(device, layoutsOf(rows)).pipe(
      switchMap(() => {
        const [code] = boundRows({ device }, rows, { resourceIndex });
        if (!code) throw new NotSavedError();
        return device.command(code.paras.Code, data, kind);
      }),
    );
  });
