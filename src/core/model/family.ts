/** The device families, in the column order of every table that has one entry per family. */
export enum Family {
  Roder2,
  Medrix4,
  Medrix3,
  KQ7,
  MedrixMini,
  Zuzud3,
  KQ8,
}

export type FamilyName = keyof typeof Family;

interface OfFamily {
  readonly family: Family;
}

/** The controllers that have nearly everything. */
export const isLargeController = ({ family }: OfFamily): boolean =>
  family === Family.Medrix4 || family === Family.Medrix3;

export const isController = (device: OfFamily): boolean =>
  isLargeController(device) || device.family === Family.MedrixMini;

export const isDosingPump = ({ family }: OfFamily): boolean => family === Family.Roder2 || family === Family.Zuzud3;

export const isLuminaire = ({ family }: OfFamily): boolean => family === Family.KQ7 || family === Family.KQ8;
