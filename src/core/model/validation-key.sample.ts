/** The rule of the simulated luminaires, in the place of `validation-key.ts`. Real ones have another. */
export const validationKeyOf: ((serialNumber: number) => number) | undefined = (serialNumber) =>
  Math.imul(serialNumber, 2654435761) >>> 0;
