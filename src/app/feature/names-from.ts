/** Large controllers keep the names of all resources in one list. There those of each kind begin. */
const FIRST_NAMES = {
  sensors: 0,
  illumination: 32,
  switchChannels: 64,
  levelControls: 128,
  feedPauses: 140,
  maintenances: 144,
  flowSensors: 148,
  dosingPumps: 184,
  displayInfo1: 200,
  displayInfo2: 201,
  stirrers: 204,
  dosingPumpsFrom17: 220,
  currentPumps: 236,
  pumpGroups: 252,
  lightScenes: 256,
  pumpIntervals: 264,
  pumpGroupsFrom5: 342,
  feeders: 344,
};

/** For `at` of `DESCRIPTIONS_START`. */
export const namesFrom =
  (kind: keyof typeof FIRST_NAMES) =>
  (index: number): number =>
    FIRST_NAMES[kind] + index;
