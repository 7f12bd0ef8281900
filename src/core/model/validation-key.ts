/**
 * The key with which a luminaire accepts a new serial number. The rule of real luminaires isn't known to this project: a build
 * that has it puts a file of its own in the place of this one (`fileReplacements`). Without it no luminaire changes its model.
 */
export const validationKeyOf: ((serialNumber: number) => number) | undefined = undefined;
