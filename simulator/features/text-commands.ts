/*
 * Answers text commands through a single parameter: a written line can be read back unchanged
 * until the reply takes its place, and GET reads values that other features keep in the device.
 */
import type { DeviceState, Feature, Parameter } from '../device-types';

/** Milliseconds until a line has given way to its reply. */
const DURATION = 100;
const UNKNOWN_COMMAND = '-2';
const UNKNOWN_RESOURCE = '-100';

const READABLE: Record<string, Parameter> = {
  ILLUMINATION: 'ILLUMINATION1_ACTPERCENT',
  SENSOR: 'SENSORPARA1_ACTVALUE',
};

/** Takes commands as text, and keeps the reply in the same place. */
export const textCommands: Feature = (device) => {
  let content = '';
  device.define(
    device.code('QUARVAPI'),
    () => content,
    (line) => {
      content = String(line);
      setTimeout(() => (content = replyTo(device, String(line))), DURATION);
    },
  );
  device.set(device.code('QUARVAPI_PROPS'), 3);
};

function replyTo(device: DeviceState, line: string): string {
  // From `get sensor[2]` come get, sensor and 2; without brackets the index falls back to 0.
  const [, command, resource = '', index] = /^\s*(GET|SET)\s+(\w+)(?:\[(\d+)\])?/i.exec(line) ?? [];
  if (!command) return UNKNOWN_COMMAND;
  if (command.toUpperCase() === 'SET') return '0';
  const place = Number(index ?? 0);
  if (resource.toUpperCase() === 'SWITCHCHANNEL') {
    return String((Number(device.get(device.code('SP_STATE'))) >> place) & 1);
  }
  const parameter = READABLE[resource.toUpperCase()];
  // Only an unknown name or a missing value gives the error; a reading of 0 is passed on.
  return String((parameter && device.get(device.code(parameter, place))) ?? UNKNOWN_RESOURCE);
}
