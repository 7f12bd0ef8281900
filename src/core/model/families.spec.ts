// @vitest-environment node

import { CurrentDevice } from '@core/link/current-device';
import { NEVER, of } from 'rxjs';
import { describe, expect, it, vi } from 'vitest';
import { CONSTANTS as c } from './constants';
import { createQuarvDevice, QuarvDeviceLirraKQ7xxx } from './families';
import { Family } from './family';
import { LIGHTCOLORS, luminaireModel } from './luminaires';
import { placeResources } from './load-resources';
import { ManagedDevice } from './managed-device';
import type { QuarvDevice } from './quarv-device';
import { QuarvResourceInfo } from './resource-info';

function device(DeviceModel: number, firmwareVersion = 999): QuarvDevice {
  const services = { log: vi.fn(), currentDevice: new CurrentDevice(), openLink: () => NEVER };
  const created = createQuarvDevice(Object.assign(new ManagedDevice(), { DeviceModel }), true, services);
  created.firmwareVersion = firmwareVersion;
  created.destroy();
  return created;
}

it('makes the device object by the model of the device', () => {
  expect(device(c.DEVICEMODEL_LIRRAKQ7_ZE)).toBeInstanceOf(QuarvDeviceLirraKQ7xxx);
  expect(() => device(99)).toThrow();
});

describe('resource layouts', () => {
  const placed = (device: QuarvDevice) => {
    placeResources(device);
    return Object.entries(device)
      .filter(([, value]) => value instanceof QuarvResourceInfo && value.baseCode > 0)
      .map(([name]) => name.slice(0, -'ResourceInfo'.length));
  };
  const LEVEL = ['levelControl', 'levelControlState', 'levelInput', 'levelInputState'];
  const DODEV = ['dosingPumpBlock1', 'dosingPumpState', 'dosingPumpState2', 'stirrer', 'timer', ...LEVEL];
  const LUMINAIRE = ['illumination', 'illuminationState'];
  const MINI = [
    ...['currentPump', 'currentPumpGroup', 'currentPumpState', 'oneToTenVInt', 'reminder', 'sensor', 'sensorState'],
    ...[
      'switchchannelsAndFunctions',
      'timer',
      'variableIllumination',
      'feeder',
      'feederStates',
      ...LEVEL,
      ...LUMINAIRE,
    ],
  ];

  it.each([
    ['MedrixMini', c.DEVICEMODEL_MEDRIX_REZUREDE, 117, MINI],
    ['MedrixMini', c.DEVICEMODEL_MEDRIX_REZUREDE, 119, [...MINI, 'illuminationBlock2', 'feedpause']],
    ['KQ7', c.DEVICEMODEL_LIRRAKQ7, 108, LUMINAIRE],
    ['KQ7', c.DEVICEMODEL_LIRRAKQ7, 109, [...LUMINAIRE, 'lightScenarios', 'maintenanceState']],
    ['KQ8', c.DEVICEMODEL_LIRRAKQ8, 100, [...LUMINAIRE, 'lightScenarios', 'maintenanceState']],
    ['Roder2', c.DEVICEMODEL_VARAREZUVO22, 153, DODEV],
    ['Zuzud3', c.DEVICEMODEL_VUDARORUVE3, 100, DODEV],
  ])('are known for each resource of a %s', (_, model, firmwareVersion, names) => {
    expect(placed(device(model, firmwareVersion)).sort()).toEqual(names.toSorted());
  });

  it('hold as many lamps as the first firmware of a small controller has places for', () => {
    const counts = [117, 118].map((firmwareVersion) => {
      const mini = device(c.DEVICEMODEL_MEDRIX_REZUREDE, firmwareVersion);
      mini.illuminationCount = 20;
      placeResources(mini);
      return mini.illuminationCount;
    });
    expect(counts).toEqual([16, 20]);
  });

  it('are known for each resource of the large controllers', () => {
    const all = Object.keys(device(c.DEVICEMODEL_MEDRIX4)).filter((name) => name.endsWith('ResourceInfo'));
    const missing = (model: number) => all.length - placed(device(model)).length;
    expect([all.length, missing(c.DEVICEMODEL_MEDRIX4), missing(c.DEVICEMODEL_MEDRIX3)]).toEqual([39, 3, 9]);
  });

  it('give the codes of each resource, bank by bank', () => {
    const layout = new QuarvResourceInfo();
    const controller = device(c.DEVICEMODEL_MEDRIX4);
    const answer = (dataUnsigned?: number) =>
      vi.spyOn(controller, 'enqueueCodesForEnquiryAsync').mockReturnValue(of([{ dataUnsigned }]));
    answer(0xff000000 + 10 * 65536 + 2 * 256 + 8);
    layout.loadResourceInfo(controller, 20000).subscribe();
    expect(layout.calcResourceCount()).toBe(16);
    expect([0, 7, 8, 9].map((i) => layout.calcCodeOffset(i))).toEqual([0, 70, 1000, 1010]);
    expect(layout.calcIndexInBank(9)).toBe(1);

    answer(undefined);
    const refused = new QuarvResourceInfo();
    for (const each of [layout, refused]) each.loadResourceInfo(controller, 20000).subscribe();
    expect([layout.calcResourceCount(), refused.calcResourceCount()]).toEqual([16, 0]);
  });

  it('stay as the app knows them where a device can not tell them', () => {
    const luminaire = device(c.DEVICEMODEL_LIRRAKQ7, 108);
    placeResources(luminaire);
    const { illuminationResourceInfo: layout, illuminationStateResourceInfo: states } = luminaire;
    const loaded = vi.fn();
    layout.loadResourceInfo(luminaire, 20000).subscribe(loaded);
    expect(loaded).toHaveBeenCalledWith(layout);
    expect([layout.calcResourceCount(), layout.calcCodeOffset(8), states.calcCodeOffset(8)]).toEqual([9, 448, 32]);
  });
});

it('tells the model of a luminaire, or the first one of its line', () => {
  const name = (family: Family, productId: number) => luminaireModel({ family, productId })?.Name;
  expect([name(Family.KQ7, 111), name(Family.KQ7, 999), name(Family.KQ8, 255), name(Family.Medrix4, 111)]).toEqual([
    'Lirra KQ7 F',
    'Lirra KQ7 A',
    'Lirra KQ8 A',
    undefined,
  ]);
  const lights = luminaireModel({ family: Family.KQ8, productId: 120 })?.ColorMixture;
  expect([lights?.[10], lights?.[11]]).toEqual([LIGHTCOLORS.LIGHTCOLOR_MOONLIGHT, LIGHTCOLORS.LIGHTCOLOR_NONE]);
});
