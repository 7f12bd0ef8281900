import type { TileContext, TileSource } from '@app/feature/tile-kind';
import { map } from 'rxjs';
import type { SensorParas } from '../sensor-model';
import { controllerSensors } from '../sensor.provider';

const PERIOD = 500;

/** Only controllers offer the tile. */
const provider = ({ device }: TileContext) => controllerSensors(device)!;

export const sensorsSource: TileSource<SensorParas> = {
  group: 1,
  list: (context) =>
    provider(context)
      .getInstalledResources()
      .pipe(map((sensors) => sensors.map(({ resourceIndex, name }) => ({ index: resourceIndex, name })))),
  read: ({ index, name = '' }, context) =>
    provider(context).getParasViewConnector({ resourceIndex: index, name }, true),
  live: (index, sensor, context) => provider(context).connectActivityStates(index, sensor, PERIOD),
  item: ({ name, description, Props }) => ({ name, subName: description, visible: Props.Enabled }),
  // All sensors of a type have its name and a number.
  category: ({ sensorType, name }) => ({ order: sensorType, title: name.replace(/ \d+$/, '') }),
};
