import type { TileSource } from '@app/feature/tile-kind';
import { EMPTY, map, of } from 'rxjs';
import type { SensorParas } from '../sensor-model';
import { dosingPumpSensor } from '../sensor-providers';

const PERIOD = 500;

export const temperatureSource: TileSource<SensorParas> = {
  group: 1,
  list: () => of([{ index: 0 }]),
  read: (_, maxAge, { device }) =>
    dosingPumpSensor(device)?.getParasViewConnector({ resourceIndex: 0, name: '' }, maxAge) ?? EMPTY,
  live: (records, { device }) =>
    dosingPumpSensor(device)
      ?.connectActivityStates(() => records.get(0)!, PERIOD)
      .pipe(map((change) => ({ index: 0, change }))) ?? EMPTY,
};
