/*
 * Writes the power limits of a luminaire once, then derives its heat sink temperature and fan
 * speed from the present light whenever they are read. Devices without a heat sink code are left
 * alone.
 */
import type { Parameter, Feature, Value } from '../device-types';

const ROOM = 250;

/** How a luminaire uses its power. Its heat sink warms with the light, and the fan follows. */
export const energyOptions: Feature = (device) => {
  const heat = device.code('ACTHEATSINKTEMP');
  if (heat < 0) return;
  const hasBalance = device.code('POWERBALANCINGFACTOR0') >= 0;
  // Read only once, at the start: below 114 the fan limit is 70, from 114 on it is 60.
  const firmware = Number(device.get(device.code('FIRMWAREVERSION')));
  const settings: Partial<Record<Parameter, Value>> = {
    OUTPUTMODE: 0,
    MAXOUTPUTPOWER: 80,
    PWMRANGELEDS: 40_000,
    ENERGYOPTIONSPROPERTIES: 0,
    ...(hasBalance
      ? {
          MAXHEATSINKTEMP: 62,
          MAXFANSPEED: firmware < 114 ? 70 : 60,
          POWERBALANCINGFACTOR0: new Uint8Array(device.count('ILLUMINATION1_ACTPERCENT')).fill(100),
        }
      : { MAXHEATSINKTEMP: 67, MAXFANSPEED: 80 }),
  };
  for (const [parameter, value] of Object.entries(settings)) device.set(device.code(parameter as Parameter), value);

  /** Per mille. */
  const light = () => {
    const count = device.count('ILLUMINATION1_ACTPERCENT');
    const all = Array.from({ length: count }, (_, i) => Number(device.get(device.code('ILLUMINATION1_ACTPERCENT', i))));
    return all.reduce((sum, one) => sum + one, 0) / count;
  };
  // Full light, 1000 per mille, gives 250 + 350 = 600, and the fan below gets 60; in the dark they
  // are 250 and 0.
  device.define(heat, () => Math.round(ROOM + 0.35 * light()));
  device.define(device.code('ACTFANSPEED'), () => Math.round(0.06 * light()));
};
