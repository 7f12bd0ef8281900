import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { LirraKQEnergyOptionsPara } from './energy-codes';

const TEXTS = {
  Extreme: 'ENERGY_OPTIONS.PROFILE_EXTREME',
  Highperformance: 'ENERGY_OPTIONS.PROFILE_HIGHPERFORMANCE',
  Balanced: 'ENERGY_OPTIONS.PROFILE_BALANCED',
  Efficient: 'ENERGY_OPTIONS.PROFILE_EFFICIENT',
};
type EnergyProfile = keyof typeof TEXTS;
type Kind = 'kq7Legacy' | 'kq7Extreme' | 'kq8';
type Limits = Pick<LirraKQEnergyOptionsPara, 'maxHeatsinkTemp' | 'maxOutputPower' | 'outputMode' | 'maxFanSpeed'>;

const limits = (maxHeatsinkTemp: number, maxOutputPower: number, outputMode: number, maxFanSpeed: number): Limits => ({
  maxHeatsinkTemp,
  maxOutputPower,
  outputMode,
  maxFanSpeed,
});

const PROFILES: Record<Kind, Partial<Record<EnergyProfile, Limits>>> = {
  kq7Legacy: {
    Highperformance: limits(65, 100, 1, 100),
    Balanced: limits(62, 80, 0, 70),
    Efficient: limits(58, 60, 0, 50),
  },
  kq7Extreme: {
    Extreme: limits(72, 100, 1, 100),
    Highperformance: limits(67, 100, 1, 90),
    Balanced: limits(62, 80, 0, 60),
    Efficient: limits(58, 60, 0, 40),
  },
  kq8: {
    Highperformance: limits(70, 100, 0, 100),
    Balanced: limits(67, 80, 0, 80),
    Efficient: limits(64, 60, 0, 60),
  },
};

function kindOf(device: QuarvDevice): Kind {
  if (device.family === Family.KQ8) return 'kq8';
  return supports(device, 'energyOptions', 'extremePerformanceSupportedMinFirmware') ? 'kq7Extreme' : 'kq7Legacy';
}

/** What the profiles of a luminaire set, the most powerful one first. */
export const profilesOf = (device: QuarvDevice) =>
  Object.entries(PROFILES[kindOf(device)]).map(([name, limits]) => ({ text: TEXTS[name as EnergyProfile], limits }));
