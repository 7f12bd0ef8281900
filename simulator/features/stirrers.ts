import type { DeviceState, Feature, Parameter } from '../device-types';

/** What the first stirrers are set to: one stirs what the first pump doses, one runs alone. */
const STIRRERS: Record<number, [props: number, partner: number]> = { 0: [1221, 0], 1: [392, 5] };

const [WITH_PUMP, WITH_SWITCH] = [1 << 10, 1 << 11];
const PUMP_RUNS = 64;
/** How long the stirrers stay as somebody has switched them by hand. */
const MANUAL_MODE_DURATION = 5000;
const DAY = 86_400;

/** Stirrers that run by their cycles, with their pump or socket, or as the hand wants them. */
export const stirrers: Feature = (device) => {
  const count = device.count('STIRRER1_PROPS');
  for (let index = 0; index < count; index++) {
    const [props, partner] = STIRRERS[index] ?? [0, 0];
    device.set(device.code('STIRRER1_PROPS', index), props);
    device.set(device.code('STIRRER1_ASSIGNEDINDEX', index), partner);
  }
  let byHand = 0;
  let endOfHand = 0;
  const planned = () => {
    const running = Array.from({ length: count }, (_, index) => (runsByItself(device, index) ? 1 << index : 0));
    return running.reduce((word, bit) => word | bit, 0);
  };
  device.define(
    device.code('STIRRER_ALLSTATES'),
    () => (Date.now() < endOfHand ? byHand : planned()),
    (written) => {
      byHand = Number(written);
      endOfHand = Date.now() + MANUAL_MODE_DURATION;
    },
  );
};

function runsByItself(device: DeviceState, index: number): boolean {
  const value = (parameter: Parameter, of = index) => Number(device.get(device.code(parameter, of)));
  const props = value('STIRRER1_PROPS');
  const partner = value('STIRRER1_ASSIGNEDINDEX');
  if (props & WITH_PUMP && value('DOSINGPUMP1_STATE', partner) & PUMP_RUNS) return true;
  if (props & WITH_SWITCH && isSwitchOn(device, partner)) return true;
  const cycles = (props >> 4) & 63;
  const second = 60 * value('TIME') + new Date().getSeconds();
  return cycles > 0 && second % (DAY / cycles) < value('STIRRER1_CYCLESDURATION');
}

/** Whether a switch channel is on. */
export function isSwitchOn(device: DeviceState, channel: number): boolean {
  const inBank = device.count('SWITCHPLUG1_FUNCTION') / device.count('SP_STATE');
  const states = Number(device.get(device.code('SP_STATE', Math.floor(channel / inBank))));
  return ((states >> (channel % inBank)) & 1) === 1;
}
