import type { Feature, Parameter, Value } from '../device-types';

const COLORS = 16;
const bytes = (byte: (color: number) => number) => new Uint8Array(Array.from({ length: COLORS }, (_, i) => byte(i)));

const BALANCED = bytes(() => 100);
const IN_ORDER = bytes((color) => (color < 10 ? color : 0));
const NOTHING = new Uint8Array();

/** One lightbar on the controller, whose colours follow the first channels, and none on the bus. */
const SETTINGS: Partial<Record<Parameter, Value>> = {
  LIRRALBTYPE: 1,
  LIRRALBMAXOUTPUTPOWER: 100,
  LIRRALBCHNASSIGNMENT0TO15: IN_ORDER,
  LIRRALBCHNASSIGNMENT0: IN_ORDER,
  LIRRALBCHNASSIGNMENT16TO19: new Uint8Array(4),
  LIRRALBPOWERBALANCINGFACTOR0TO15: BALANCED,
  LIRRALBPOWERBALANCINGFACTOR0: BALANCED,
  LIRRALBMXBTYPE: 0,
  LIRRALBMXBMAXOUTPUTPOWER: 100,
  LIRRALBMXBCHNASSIGNMENT0TO15: NOTHING,
  LIRRALBMXBCHNASSIGNMENT0: NOTHING,
  LIRRALBMXBCHNASSIGNMENT16TO19: NOTHING,
  LIRRALBMXBPOWERBALANCINGFACTOR0TO15: NOTHING,
  LIRRALBMXBPOWERBALANCINGFACTOR0: NOTHING,
};

export const lightbars: Feature = (device) => {
  for (const [parameter, value] of Object.entries(SETTINGS)) {
    const code = device.code(parameter as Parameter);
    if (code >= 0) device.set(code, value);
  }
};
