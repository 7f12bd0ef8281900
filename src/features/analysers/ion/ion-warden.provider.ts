import { all } from '@app/feature/bound-rows';
import { DeviceResources, type Table } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import { keepsMeasurements } from '@core/model/device-abilities';
import { MeasurementSourceId } from '@core/model/logbook-records';
import type { QuarvDevice } from '@core/model/quarv-device';
import { GetSensorColor } from '@core/model/sensor-color';
import { GetTypeName } from '@core/model/sensor-descriptions';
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
  readonly m_SensorType: SensorType;
}

const IONS: Table<Ion> = {
  empty: { resourceIndex: 0, m_SensorType: SensorType.NONE },
  rows: [
    {
      ...{ code: TYPE.code, at: TYPE.at },
      fields: ['m_SensorType'],
      read: (answer) => ({ m_SensorType: TYPE.read(answer) }),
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
      map((ions) => ions.filter(({ m_SensorType }) => m_SensorType)),
      map((ions) => ions.map((ion) => ({ ...ion, name: GetTypeName(ion.m_SensorType, this.device) }))),
    );
  }
}

/** For lists of other features. */
export const listedIons: ResourceSource<Ion> = {
  resources: (device) => new Ions(device),
  measuredBy: ['m_SensorType'],
  measured({ resourceIndex, m_SensorType: type }, device) {
    if (!keepsMeasurements(device)) return undefined;
    const { text, decimals } = unitOf(type);
    return {
      source: MeasurementSourceId.IONWARDEN1 + resourceIndex,
      units: [text],
      decimals: [decimals],
      shownDecimals: [decimals],
      shownUnit: 0,
      color: GetSensorColor(type, 0),
    };
  },
};
