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
