import { isMyQuarvConnectionType } from '@core/link/connection-types';
import { NotReadError } from '@core/link/errors';
import { catchError, map, type Observable, of, switchMap, throwError } from 'rxjs';
import { getParasOfAllAssignedMXBDevices } from './assigned-bus-devices';
import { codeOfParameter } from './codes/generic-code-map';
import { supports } from './limits/supports';
import { getResourceCounts, placeResources } from './load-resources';
import { MXBDefs } from './mxb-defs';
import type { MXBDeviceInfo } from './mxb-device-info';
import type { QuarvDevice } from './quarv-device';
import { countCodes } from './resource-counts';
import {
  loadCommunicationProtocol,
  loadSystemInformation,
  loadSystemModuleNetworkInformation,
} from './system-information';

/** Each step starts when the one before has answered; the first failure ends them all. */
const STEPS: ((device: QuarvDevice) => Observable<true>)[] = [
  loadSystemInformation,
  loadSystemModuleNetworkInformation,
  loadCommunicationProtocol,
  getResourceCounts,
  (device) => of(placeResources(device)).pipe(map(() => true)),
  loadMXBInfos,
  (device) => device.getMemoryState(),
];

/** Reads what must be known of a device before any screen opens. */
export function startUp(device: QuarvDevice): Observable<true> {
  return STEPS.reduce((done, step) => done.pipe(switchMap(() => step(device))), of<true>(true));
}

/** What the selection of a device and the steps above ask for, whatever its firmware. */
const ALWAYS_ASKED = [
  'FIRMWAREVERSION',
  'PRODUCTID',
  'PIN',
  'DATE',
  'TIME',
  'WIFI_FIRMWAREVERSION',
  'MYQUARV_PROPS',
  'MEMORYSTATE',
] as const;

/**
 * Over the cloud each answer takes its time: one message brings most of what is else asked for step by step. What fails is told to
 * those who need it.
 */
export function readAhead(device: QuarvDevice): void {
  if (!isMyQuarvConnectionType(device.socket.getConnectionType())) return;
  const codes = ALWAYS_ASKED.map((parameter) => codeOfParameter(device.family, parameter));
  const all = [...codes, ...Object.values(countCodes(device.family))];
  device.enqueueCodesForEnquiryAsync(all.map((code) => ({ code }))).subscribe({ error: () => undefined });
}

const { DeviceTypes } = MXBDefs;

/** Stand for the devices on the bus where they can't be read, so that the screens of the analysers can be reached. */
const UNKNOWN_BUS_DEVICES = [
  DeviceTypes.MXB_DEVICETYPE_IONWARDEN,
  DeviceTypes.MXB_DEVICETYPE_IONWARDEN_ZE,
  DeviceTypes.MXB_DEVICETYPE_KHWARDEN,
  DeviceTypes.MXB_DEVICETYPE_KHWARDEN_ZE,
];

/** Reading the bus needs writing: each device on it is selected first. */
function loadMXBInfos(device: QuarvDevice): Observable<true> {
  if (!device.isMXBDevice()) return of(true);
  const canBeRead = supports(device, 'mxb', 'minFirmware') && device.isWritable();
  const unknown: MXBDeviceInfo[] = UNKNOWN_BUS_DEVICES.map((Type) => ({ Type }));
  // A device that doesn't tell how many there are has none.
  const assigned = getParasOfAllAssignedMXBDevices(device).pipe(
    catchError((error: unknown) => (error instanceof NotReadError ? of([]) : throwError(() => error))),
  );
  return (canBeRead ? assigned : of(unknown)).pipe(
    map((devices) => {
      // The owner may have withdrawn the right to write since the app heard of it last.
      const isRefused = devices.length > 0 && devices.every(({ Type }) => Type === undefined);
      device.busDevices = isRefused ? unknown : devices;
      return true;
    }),
  );
}
