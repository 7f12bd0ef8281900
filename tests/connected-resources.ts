import type { Resource } from '@app/feature/bound-rows';
import type { DeviceResources, Listed } from '@app/feature/device-resources';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import type { QuarvDevice } from '@core/model/quarv-device';
import { connect } from './connected-device';

/** Connects a device to read and save the first of its resources, as analysers. */
export async function connectResources<R extends Resource>(
  resourcesOf: (device: QuarvDevice) => DeviceResources<R>,
  ...[model, options]: Parameters<typeof connect>
) {
  const connection = await connect(model, options);
  const { device, simulated, outcome } = connection;
  const resources = resourcesOf(device);
  const codeOf = (parameter: Parameter) => codeOfParameter(device.family, parameter);
  const set = (values: Partial<Record<Parameter, number>>) =>
    Object.entries(values).forEach(([parameter, value]) => simulated.set(codeOf(parameter as Parameter), value));
  const read = () => outcome(resources.read({ resourceIndex: 0 } as Listed<R>, 'all', 'fresh'), 2);
  /** What a save writes, in its order. */
  const save = async (changes: Partial<R>) => {
    const record = await read();
    simulated.writes.length = 0;
    await outcome(resources.write(record, changes), 2);
    return simulated.writes.map(({ code, value }) => [code, value]);
  };
  return { ...connection, resources, codeOf, set, read, save };
}
