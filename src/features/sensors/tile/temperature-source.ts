import type { TileContext, TileSource } from '@app/feature/tile-kind';
import type { SensorParas } from '../sensor-model';
import { dosingPumpSensor } from '../dodev-sensor.provider';

const PERIOD = 500;

/** Only dosing pumps offer the tile. */
const provider = ({ device }: TileContext) => dosingPumpSensor(device)!;

export const temperatureSource: TileSource<SensorParas> = {
  group: 1,
  read: ({ index }, context) => provider(context).getParasViewConnector({ resourceIndex: index, name: '' }),
  live: (_, sensor, context) => provider(context).connectActivityStates(sensor, PERIOD),
};
