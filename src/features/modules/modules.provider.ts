import { all, type Resource } from '@app/feature/bound-rows';
import { DeviceResources, numbered, type Table } from '@app/feature/device-resources';
import { packed } from '@app/feature/packed';
import { NotReadError, NotSavedError } from '@core/link/errors';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { QuarvDevice } from '@core/model/quarv-device';
import { plausibleCount } from '@core/model/resource-counts';
import { exhaustMap, filter, first, map, type Observable, switchMap, throwError, timeout, timer } from 'rxjs';
import { MODULE_IDENTIFIER } from './module-identifiers';

/** What is plugged into one of a controller's slots, which are its resources. What it hasn't told is null. */
export interface ModuleEntry extends Resource {
  readonly Class: number | null;
  /** In hundredths. */
  readonly Version: number | null;
  /** As the module reports it. */
  readonly Identifier: number | null;
}

const slot = { at: (index: number) => index } as const;

const SLOTS: Table<ModuleEntry> = {
  empty: { resourceIndex: 0, Class: null, Version: null, Identifier: null },
  rows: [
    { ...slot, code: 'MODUL0STATE', ...packed<ModuleEntry>({ Class: [0, 8] }) },
    { ...slot, code: 'MODUL0VERSION', field: 'Version' },
    { ...slot, code: 'MODUL0ID', field: 'Identifier' },
  ],
};

/** The modules of a controller, without its empty slots. */
export function getModuleEntries(device: QuarvDevice): Observable<ModuleEntry[]> {
  const slots = new DeviceResources(device, SLOTS);
  return device.enqueueCodesForEnquiryAsync([{ code: codeOfParameter(device.family, 'SLOTCOUNT') }], 'fresh').pipe(
    switchMap(([count]) => {
      if (count?.data === undefined) throw new NotReadError();
      return all(numbered<ModuleEntry>(plausibleCount(count.data)).map((one) => slots.read(one, 'all', 'fresh')));
    }),
    map((entries) => entries.filter(({ Class }) => Class !== null && Class !== MODULE_IDENTIFIER.MODULECLASS_NONE)),
  );
}

/** How the controller talks to pumps by radio, through a module of any slot. */
export interface PWCModuleConfigPara extends Resource {
  readonly WirelessAddress: number | null;
  readonly WirelessChannel: number | null;
}

export const pwcOf = (device: QuarvDevice) =>
  new DeviceResources<PWCModuleConfigPara>(device, {
    empty: { resourceIndex: 0, WirelessAddress: null, WirelessChannel: null },
    rows: [
      {
        code: 'WIRELESS_ADDRESS_CHANNEL',
        required: true,
        ...packed<PWCModuleConfigPara>({ WirelessAddress: [0, 8], WirelessChannel: [8, 8] }),
      },
    ],
  });

/** A module needs a moment to become another one. */
const LONGEST_CHANGE = 10_000;
const ASK_AGAIN = 500;

/** What the module in a slot measures: that goes by its identifier. */
export interface SensorModuleConfigPara extends Resource {
  readonly Identifier: number | null;
}

class SensorModules extends DeviceResources<SensorModuleConfigPara> {
  /** Saved is what the module reports then. */
  override write(module: SensorModuleConfigPara, { Identifier }: Partial<SensorModuleConfigPara>): Observable<true> {
    const isSaid = sendModuleMessage(this.device, module, MODULE_IDENTIFIER.MODULECMD_SETIDENTIFIER, [Identifier ?? 0]);
    const isDone = timer(0, ASK_AGAIN).pipe(
      exhaustMap(() => this.read(module, ['Identifier'], 'fresh')),
      filter((told) => told.Identifier === Identifier),
      timeout({ first: LONGEST_CHANGE, with: () => throwError(() => new NotSavedError()) }),
      first(),
      map((): true => true),
    );
    return isSaid.pipe(switchMap(() => isDone));
  }
}

export const sensorModulesOf = (device: QuarvDevice) =>
  new SensorModules(device, {
    empty: { resourceIndex: 0, Identifier: null },
    rows: [{ ...slot, code: 'MODUL0ID', required: true, field: 'Identifier' }],
  });

const sendModuleMessage = (device: QuarvDevice, { resourceIndex }: Resource, command: number, data: number[]) =>
  device.save([
    { code: codeOfParameter(device.family, 'SENDMODULECMD'), bytesData: [resourceIndex, command, ...data] },
  ]);
