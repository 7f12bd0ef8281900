import { DEVICE_NUMBERS as n } from '@core/model/device-numbers';
import { PRODUCT_IDS } from '@core/model/product-ids';

interface Model {
  readonly letter: string;
  /** The model's part of the serial number. */
  readonly number: number;
}

/** Models of the same size, colour and edition: a luminaire can become each of its kind. */
const kind = (letters: string, ...numbers: number[]): readonly Model[] =>
  numbers.map((number, i) => ({ number, letter: letters[i]! }));

const KINDS = [
  kind(
    'CDEG',
    n.DEVICENUMBER_LIRRAKQ7C_BLACK,
    n.DEVICENUMBER_LIRRAKQ7D_BLACK,
    n.DEVICENUMBER_LIRRAKQ7E_BLACK,
    n.DEVICENUMBER_LIRRAKQ7G_BLACK,
  ),
  kind(
    'CDEG',
    n.DEVICENUMBER_LIRRAKQ7C_SIWH,
    n.DEVICENUMBER_LIRRAKQ7D_SIWH,
    n.DEVICENUMBER_LIRRAKQ7E_SIWH,
    n.DEVICENUMBER_LIRRAKQ7G_SIWH,
  ),
  kind(
    'ABFH',
    n.DEVICENUMBER_LIRRAKQ7A_BLACK,
    n.DEVICENUMBER_LIRRAKQ7B_BLACK,
    n.DEVICENUMBER_LIRRAKQ7F_BLACK,
    n.DEVICENUMBER_LIRRAKQ7H_BLACK,
  ),
  kind(
    'ABFH',
    n.DEVICENUMBER_LIRRAKQ7A_SIWH,
    n.DEVICENUMBER_LIRRAKQ7B_SIWH,
    n.DEVICENUMBER_LIRRAKQ7F_SIWH,
    n.DEVICENUMBER_LIRRAKQ7H_SIWH,
  ),
  kind(
    'ABFH',
    n.DEVICENUMBER_LIRRAKQ7A_ZE,
    n.DEVICENUMBER_LIRRAKQ7B_ZE,
    n.DEVICENUMBER_LIRRAKQ7F_ZE,
    n.DEVICENUMBER_LIRRAKQ7H_ZE,
  ),
];

/** What a luminaire with this serial number can become, its present model among them. Nothing for other devices. */
export function modelsFor(serialNumber: number): readonly Model[] {
  const present = PRODUCT_IDS.getDevicenumber(serialNumber);
  return KINDS.find((models) => models.some(({ number }) => number === present)) ?? [];
}

/** The serial number of the same luminaire as another model. */
export const asModel = (serialNumber: number, model: number): number =>
  serialNumber + 1000 * (model - PRODUCT_IDS.getDevicenumber(serialNumber));
