/*
 * Fills the device with reminders and offers a mask of those that are due. Due days are stored as
 * day numbers, counted from the device's date at the start, while the mask compares them with the
 * date at the time of reading.
 */
import type { Feature } from '../device-types';

const COUNT = 16;
const INACTIVE = 65535;

interface Reminder {
  text: string;
  days: number;
  repeats: boolean;
  /** Days from today. */
  due?: number;
}

const REMINDERS: Reminder[] = [
  { text: 'Clean the glass', days: 1, repeats: false, due: 0 },
  { text: 'Change the water', days: 7, repeats: true, due: -3 },
  { text: 'Test the nitrate', days: 14, repeats: true, due: 5 },
  // It has left behind what it was.
  { text: 'Replace the carbon', days: 30, repeats: true },
];
const NONE: Reminder = { text: '', days: 0, repeats: false };

/** Reminders, which are due from their day on until someone gives them another one. */
export const reminders: Feature = (device) => {
  const today = () => Number(device.get(device.code('DATE')));
  device.set(device.code('GETREMINDERCOUNT'), COUNT);
  const dates = Array.from({ length: device.count('MEM1_NEXTMEM') }, (_, index) => {
    const { text, days, repeats, due } = REMINDERS[index] ?? NONE;
    device.set(device.code('MEM1_TEXT01', index), text);
    device.set(device.code('MEM1_DAYS', index), days);
    device.set(device.code('MEM1_REPEAT', index), Number(repeats));
    const date = device.code('MEM1_NEXTMEM', index);
    // On day 20000 a due of -3 stores 19997. One without a due day gets 65535, which keeps it out
    // of the mask while the date is lower.
    device.set(date, due === undefined ? INACTIVE : today() + due);
    return date;
  });
  // Reminder 0 is bit 0, so the first two being due reads 3.
  device.define(device.code('REMINDERMASK'), () =>
    dates.reduce((mask, date, index) => (Number(device.get(date)) <= today() ? mask | (1 << index) : mask), 0),
  );
};
