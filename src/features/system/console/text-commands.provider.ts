import type { Resource } from '@app/feature/bound-rows';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { QuarvDevice } from '@core/model/quarv-device';
import { delay, map, type Observable, switchMap } from 'rxjs';

/** The device takes no longer lines. */
export const LONGEST_LINE = 64;
/** Milliseconds from the acknowledgement of a line to its reply. */
const REPLY_DELAY = 300;

export interface TextCommandsPara extends Resource {
  /** What text commands may do: 0 nothing, 1 read, 3 write too. */
  readonly access: number | null;
}

const TEXT_COMMANDS: Table<TextCommandsPara> = {
  empty: { resourceIndex: 0, access: null },
  rows: [{ code: 'QUARVAPI_PROPS', field: 'access' }],
};
export const textCommandsOf = (device: QuarvDevice) => new DeviceResources(device, TEXT_COMMANDS);

/** Sends a line as it was typed, and brings the device's reply. */
export function sendTextCommand(device: QuarvDevice, line: string): Observable<string> {
  const code = codeOfParameter(device.family, 'QUARVAPI');
  // What starts something must not start it twice.
  const sent = /^\s*get\b/i.test(line) ? device.save([{ code, stringData: line }]) : device.command(code, line);
  return sent.pipe(
    delay(REPLY_DELAY),
    switchMap(() => device.enqueueCodesForEnquiryAsync([{ code, isStringData: true }], 'now')),
    map(([answer]) => answer?.stringData ?? ''),
  );
}
