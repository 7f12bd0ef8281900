import type { Feature, Value } from '../device-types';

/** A module for pump radio, two for sensors, and an empty slot. */
const SLOTS = [
  { class: 4, version: 105, identifier: 48 },
  { class: 2, version: 100, identifier: 20 },
  { class: 7, version: 0, identifier: 0 },
  { class: 2, version: 250, identifier: 45 },
];

const SET_IDENTIFIER = 43;
/** A module becomes another one after so many milliseconds. */
const CHANGE_DURATION = 2000;
/** Channel 11, address 1. */
const RADIO = 2817;

/** The slots of a controller, with what is plugged in. */
export const modules: Feature = (device) => {
  const slotCount = device.code('SLOTCOUNT');
  if (slotCount < 0) return;
  device.set(slotCount, SLOTS.length);
  device.set(device.code('WIRELESS_ADDRESS_CHANNEL'), RADIO);
  SLOTS.forEach((slot, index) => {
    device.set(device.code('MODUL0STATE', index), slot.class);
    device.set(device.code('MODUL0VERSION', index), slot.version);
    device.set(device.code('MODUL0ID', index), slot.identifier);
  });

  let command: Value = new Uint8Array();
  device.define(
    device.code('SENDMODULECMD'),
    () => command,
    (written) => {
      command = written;
      const [slot = 0, number, identifier = 0] = written as Uint8Array;
      if (number !== SET_IDENTIFIER) return;
      setTimeout(() => device.set(device.code('MODUL0ID', slot), identifier), CHANGE_DURATION);
    },
  );
};
