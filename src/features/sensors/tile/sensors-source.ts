import type { TileSource } from '@app/feature/tile-kind';
import { EMPTY, map, merge } from 'rxjs';
import type { SensorParas } from '../sensor-model';
import { controllerSensors } from '../sensor-providers';

const PERIOD = 500;

export const sensorsSource: TileSource<SensorParas> = {
  group: 1,
  list: ({ device }) =>
    controllerSensors(device)
      ?.getInstalledResources()
      .pipe(map((sensors) => sensors.map(({ resourceIndex, name }) => ({ index: resourceIndex, name })))) ?? EMPTY,
  read: ({ index, name = '' }, maxAge, { device }) =>
    controllerSensors(device)?.getParasViewConnector({ resourceIndex: index, name }, true, maxAge) ?? EMPTY,
  item: ({ name, description, Props }) => ({ name, subName: description, visible: Props.Enabled }),
  // All sensors of a type have its name and a number.
  category: ({ sensorType, name }) => ({ order: sensorType, title: name.replace(/ \d+$/, '') }),
  live(records, { device }) {
    const provider = controllerSensors(device);
    if (!provider) return EMPTY;
    const lives = [...records.keys()].map((index) =>
      provider
        .connectActivityStates(index, () => records.get(index)!, PERIOD)
        .pipe(map((change) => ({ index, change }))),
    );
    return merge(...lives);
  },
};
