import { all } from '@app/feature/bound-rows';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import { keepsMeasurements } from '@core/model/device-abilities';
import { MeasurementSourceId } from '@core/model/logbook-records';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getSensorColor } from '@core/model/sensor-color';
import { getTypeName } from '@core/model/sensor-descriptions';
import { SensorType } from '@core/model/sensor-type';
import { map, of } from 'rxjs';
import { hasIonWarden } from '../analysers-on-bus';
import { ionWardenTable, TYPE } from './ion-warden-codes';
import { type IonWardenPara, SLOTS, unitOf } from './ion-warden-model';

/** The analyser of ions, which a device has once or not at all. */
class IonWardens extends DeviceResources<IonWardenPara> {
  constructor(device: QuarvDevice) {
    super(device, ionWardenTable(device));
  }

  /** The only one has no number. */
  override installed() {
    return of(hasIonWarden(this.device) ? [{ resourceIndex: 0, name: 'ION Warden' }] : []);
  }
}

export const ionWardensOf = (device: QuarvDevice) => new IonWardens(device);

/** An ion as others list it, by its slot. */
interface Ion {
  readonly resourceIndex: number;
  readonly sensorType: SensorType;
}

const IONS: Table<Ion> = {
  empty: { resourceIndex: 0, sensorType: SensorType.NONE },
  rows: [
    {
      ...{ code: TYPE.code, at: TYPE.at },
      fields: ['sensorType'],
      read: (answer) => ({ sensorType: TYPE.read(answer) }),
    },
  ],
};

class Ions extends DeviceResources<Ion> {
  constructor(device: QuarvDevice) {
    super(device, IONS);
  }

  override installed() {
    const slots = hasIonWarden(this.device) ? SLOTS : [];
    return all(slots.map((resourceIndex) => this.read({ resourceIndex }, 'all'))).pipe(
      map((ions) => ions.filter(({ sensorType }) => sensorType)),
      map((ions) => ions.map((ion) => ({ ...ion, name: getTypeName(ion.sensorType, this.device) }))),
    );
  }
}

/** For lists of other features. */
export const listedIons: ResourceSource<Ion> = {
  resources: (device) => new Ions(device),
  measuredBy: ['sensorType'],
  measured({ resourceIndex, sensorType: type }, device) {
    if (!keepsMeasurements(device)) return undefined;
    const { text, decimals } = unitOf(type);
    return {
      source: MeasurementSourceId.IONWARDEN1 + resourceIndex,
      units: [text],
      decimals: [decimals],
      shownDecimals: [decimals],
      shownUnit: 0,
      color: getSensorColor(type, 0),
    };
  },
};
