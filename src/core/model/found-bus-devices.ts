import { NotReadError, NotSavedError } from '@core/link/errors';
import { codeOfParameter } from './codes/generic-code-map';
import type { Parameter } from './codes/parameter';
import { MXBDeviceInfo } from './mxb-device-info';
import type { QuarvDevice } from './quarv-device';
import { plausibleCount } from './resource-counts';
import { concat, concatMap, delay, last, map, type Observable, range, switchMap, toArray } from 'rxjs';

/** The master needs so many milliseconds to find all that hangs on its bus. */
const SEARCH_DURATION = 3000;

/**
 * Looks for everything on the bus, also what isn't assigned to the device. The place in the list is that in the search. What the
 * device hasn't told of one is missing.
 */
export function getParasOfAllAttachedMXBDevices(device: QuarvDevice): Observable<MXBDeviceInfo[]> {
  // Sent a second time it would begin anew.
  const search = device.command(codeOf(device, 'MXB_FINDDEVICES'), 0, 'start').pipe(delay(SEARCH_DURATION));
  const found = read(device, 'MXB_FINDDEVICES').pipe(
    switchMap(([count]) => {
      if (count?.data === undefined) throw new NotReadError();
      return range(0, plausibleCount(count.data));
    }),
    concatMap((place) => select(device, place).pipe(switchMap(() => readSelected(device)))),
    toArray(),
  );
  return device.withBusAlone(search.pipe(switchMap(() => found)));
}

/**
 * Takes the chosen ones of a search into use, in its order, and all others out of it. Of a device of which it isn't known whether
 * it is in use nothing changes.
 */
export function setAssignmentOfAllMXBDevices(device: QuarvDevice, found: readonly MXBDeviceInfo[]): Observable<true> {
  const choices = found.flatMap((one, place) =>
    canBeAssigned(one) ? [select(device, place).pipe(switchMap(() => choose(device, one)))] : [],
  );
  const assign = device.command(codeOf(device, 'MXB_ASSIGNDEVICES'), 0, 'repeat');
  return device.withBusAlone(concat(...choices, assign).pipe(last()));
}

/** Other controllers are on the bus for themselves. */
export const canBeAssigned = ({ Type = -1, isAssigned }: MXBDeviceInfo): boolean =>
  isAssigned !== undefined && MXBDeviceInfo.isPeripheral(Type);

export const resetMXBDevices = (device: QuarvDevice): Observable<true> =>
  device.command(codeOf(device, 'MXB_SYSTEMRESET'), 0, 'repeat');

const select = (device: QuarvDevice, place: number) =>
  device.save([{ code: codeOf(device, 'MXB_CURRENTFOUNDDEVICEINDEX'), data: place }]);

const readSelected = (device: QuarvDevice): Observable<MXBDeviceInfo> =>
  read(device, 'MXB_FOUNDDEVICESERIAL', 'MXB_FOUNDDEVICESELECT').pipe(
    map(([serial, choice]) => {
      const Serialnumber = serial?.dataUnsigned;
      const Type = Serialnumber === undefined ? undefined : MXBDeviceInfo.getDeviceType(Serialnumber);
      const isAssigned = choice?.data === undefined ? undefined : choice.data !== 0;
      // A search doesn't tell it, but of those in use it is known.
      const known = device.busDevices.find((one) => one.Serialnumber === Serialnumber);
      const { Firmwareversion } = known ?? {};
      return { Serialnumber, Type, deviceName: MXBDeviceInfo.getDeviceName(Type), isAssigned, Firmwareversion };
    }),
  );

/** Another phone may have searched or selected since: then the choice has reached another device, and must not be assigned. */
function choose(device: QuarvDevice, { Serialnumber, isAssigned }: MXBDeviceInfo): Observable<true> {
  const code = codeOf(device, 'MXB_FOUNDDEVICESELECT');
  return device.save([{ code, data: isAssigned ? 1 : 0 }]).pipe(
    switchMap(() => readSelected(device)),
    map((chosen) => {
      if (chosen.Serialnumber !== Serialnumber || chosen.isAssigned !== isAssigned) throw new NotSavedError(code);
      return true;
    }),
  );
}

const codeOf = (device: QuarvDevice, parameter: Parameter) => codeOfParameter(device.family, parameter);

const read = (device: QuarvDevice, ...parameters: Parameter[]) =>
  device.enqueueCodesForEnquiryAsync(
    parameters.map((parameter) => ({ code: codeOf(device, parameter) })),
    'now',
  );
