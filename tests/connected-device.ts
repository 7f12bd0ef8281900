import { CurrentDevice } from '@core/link/current-device';
import { CONSTANTS as c } from '@core/model/constants';
import { createQuarvDevice } from '@core/model/families';
import { ManagedDevice } from '@core/model/managed-device';
import { PRODUCT_IDS as p } from '@core/model/product-ids';
import { features } from '@features/index';
import { startDevice } from '@simulator/device';
import type { DeviceOptions } from '@simulator/device-types';
import { MemoryLinks } from '@simulator/memory-links';
import type { Observable } from 'rxjs';
import { onTestFinished, vi } from 'vitest';

const MODELS = {
  Medrix4: { DeviceModel: c.DEVICEMODEL_MEDRIX4, productId: p.PRODUCTID_MEDRIX_4, firmwareVersion: 753 },
  Medrix3: { DeviceModel: c.DEVICEMODEL_MEDRIX3, productId: p.PRODUCTID_MEDRIX_3_V3, firmwareVersion: 650 },
  MedrixMini: {
    DeviceModel: c.DEVICEMODEL_MEDRIX_REZUREDE,
    productId: p.PRODUCTID_MEDRIX_REZUREDE,
    firmwareVersion: 123,
  },
  Roder2: {
    DeviceModel: c.DEVICEMODEL_VARAREZUVO22,
    productId: p.PRODUCTID_VARAREZUVO22_STANDALONE,
    firmwareVersion: 163,
  },
  Zuzud3: {
    DeviceModel: c.DEVICEMODEL_VUDARORUVE3,
    productId: p.PRODUCTID_VUDARORUVE3_STANDALONE,
    firmwareVersion: 104,
  },
};

interface Connection extends DeviceOptions {
  /** One of the `QUARVDEVICE_CONNECTIONTYPE_` constants. */
  connectionType?: number;
  readWrite?: boolean;
}

/**
 * A simulated device and, connected to it, the app's device object with the providers of all features. Time stands still but
 * for `wait` and `outcome`, until the test ends.
 */
export async function connect(
  model: keyof typeof MODELS,
  { connectionType, readWrite = true, ...options }: Connection = {},
) {
  const { DeviceModel, ...identity } = MODELS[model];
  const simulated = await startDevice({ ...identity, ...options });
  vi.useFakeTimers();
  const record = Object.assign(new ManagedDevice(), {
    DeviceModel,
    ConnectionType: connectionType,
    Host: 'device',
    Port: '1',
    MyQuarvID: simulated.cloudId,
  });
  const { openLink } = new MemoryLinks(simulated);
  const makers = Object.assign({}, ...features.map(({ providers }) => providers));
  const services = { log: vi.fn(), currentDevice: new CurrentDevice(), openLink, features: makers };
  const device = createQuarvDevice(record, readWrite, services);
  device.productId = options.productId ?? identity.productId;
  onTestFinished(async () => {
    device.destroy();
    vi.useRealTimers();
    await simulated.stop();
  });

  const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
  /** What a stream has emitted after some seconds; the error when it has failed. */
  const outcome = async <T>(stream: Observable<T>, seconds = 10): Promise<T> => {
    let last: unknown;
    const listening = stream.subscribe({ next: (value) => (last = value), error: (error) => (last = error) });
    await wait(seconds * 1000);
    listening.unsubscribe();
    return last as T;
  };

  await outcome(device.LoadDetailledSystemInformation());
  simulated.writes.length = 0;
  return { device, simulated, wait, outcome };
}
