import { CONSTANTS as c } from './constants';
import { Family } from './family';

const MODELS: [family: Family, models: number[]][] = [
  [Family.Medrix4, [c.DEVICEMODEL_MEDRIX4, c.DEVICEMODEL_MEDRIX41, c.DEVICEMODEL_MEDRIX_ZE]],
  [Family.Medrix3, [c.DEVICEMODEL_MEDRIX3]],
  // The other two models of this family have the same number.
  [Family.MedrixMini, [c.DEVICEMODEL_MEDRIX_REZUREDE]],
  [Family.KQ7, [c.DEVICEMODEL_LIRRAKQ7, c.DEVICEMODEL_LIRRAKQ7_ZE]],
  [Family.KQ8, [c.DEVICEMODEL_LIRRAKQ8]],
  [
    Family.Roder2,
    [
      c.DEVICEMODEL_VARAREZUVO2,
      c.DEVICEMODEL_DUVEZEVAVIVEZA,
      c.DEVICEMODEL_VARAREZUVO22,
      c.DEVICEMODEL_DUVEZEVAVIVEZA22,
      c.DEVICEMODEL_DOSERSTANDALONE_ZE,
      c.DEVICEMODEL_DOSERMAXISTANDALONE_ZE,
    ],
  ],
  [Family.Zuzud3, [c.DEVICEMODEL_VUDARORUVE3, c.DEVICEMODEL_VUDARORUVE3MAXISTANDALONE]],
];

/** The family of a device model, one of the `DEVICEMODEL_` constants. */
export function familyOfModel(model: number): Family | undefined {
  return MODELS.find(([, models]) => models.includes(model))?.[0];
}
