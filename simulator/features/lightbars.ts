/*
 * Stores a fixed set of lightbar settings in the device and reports which colours of each lightbar
 * are lit. The report reads the settings back from the device, so a changed channel assignment
 * shows in it. Each position in an assignment is a colour, and the byte there names the
 * illumination channel it follows.
 */
import type { DeviceState, Feature, Parameter, Value } from '../device-types';
import { isLit } from './illumination';

const COLORS = 16;
/** From here on a byte names a variable channel. */
const VARIABLE = 128;
const bytes = (byte: (color: number) => number) => new Uint8Array(Array.from({ length: COLORS }, (_, i) => byte(i)));

const BALANCED = bytes(() => 100);
/**
 * Colour 3 follows channel 3, while colours 10 to 15 all name channel 0 and shine with it.
 */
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
    // A negative code means that this device lacks the parameter.
    if (code >= 0) device.set(code, value);
  }
  device.report('lightbars', () => ({ controller: litColours(device, ''), bus: litColours(device, 'MXB') }));
};

/** The colours of a lightbar, counted from 0, whose illumination channels shine. */
function litColours(device: DeviceState, place: '' | 'MXB'): number[] {
  const bytes = (parameter: Parameter) => [...((device.get(device.code(parameter)) as Uint8Array | undefined) ?? [])];
  const [first, short, last] = [
    bytes(`LIRRALB${place}CHNASSIGNMENT0TO15`),
    bytes(`LIRRALB${place}CHNASSIGNMENT0`),
    bytes(`LIRRALB${place}CHNASSIGNMENT16TO19`),
  ];
  // The last four count on behind whichever table was taken, from 16 behind a full one.
  const channels = [...(first.length ? first : short), ...last];
  // Type 0, as on the bus, yields no colours.
  return device.get(device.code(`LIRRALB${place}TYPE`))
    ? [...channels.keys()].filter((colour) => channels[colour]! < VARIABLE && isLit(device, channels[colour]!))
    : [];
}
