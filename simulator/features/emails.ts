/*
 * Fills the mail account and a few stored e-mails into the device's codes once, at the start;
 * nothing here sends them or runs later. Account settings are chosen by family, and each e-mail is
 * spread over the codes of its own place.
 */
import { Family } from '@core/model/family';
import type { DeviceState, Feature, Parameter, Value } from '../device-types';

const ACCOUNT: Partial<Record<Parameter, Value>> = {
  SMTP_SERVERDOMAIN: 'smtp.example',
  SMTP_ACCESSMODE: 4,
  SMTP_PORT: 587,
  SMTP_ACCOUNT: 'owner',
  SMTP_PASSWORD: 'Coral-and-salt',
  SMTP_SENDER: 'a@b.example',
  SMTP_USERNAME: 'Reef tank',
};
/** 192.168.0.1, without encryption. */
const OLDER: Partial<Record<Parameter, Value>> = {
  SMTP_SERVERDOMAIN: '',
  SMTP_SERVERIP: 3232235521,
  SMTP_ACCESSMODE: 3,
};

interface Email {
  /**
   * Index of the slot. The slots between the listed ones are left untouched.
   */
  place: number;
  recipient: string;
  subject: string;
  condition: number;
  minutes: number;
  body: string;
}

const SENSORS = '$$REPS[32][0]$$$$SENN[x]$$ : $$SENV[x]$$\n$$REPE$$\n';
const EMAILS: Email[] = [
  { place: 0, recipient: 'owner@example.com', subject: 'Alarm', condition: 1024, minutes: 0, body: SENSORS },
  { place: 2, recipient: 'owner@example.com', subject: 'Good morning', condition: 259, minutes: 480, body: '\n' },
  // Deleted, but for what it was.
  { place: 5, recipient: '', subject: 'Old', condition: 1025, minutes: 720, body: 'Left over' },
];

/** E-mails that the controller sends by itself; the commands for it are listed among the writes. */
export const emails: Feature = (device) => {
  // The later spread wins, so the older family keeps the port and names but gets its own server
  // and access mode.
  const account = device.family === Family.Medrix3 ? { ...ACCOUNT, ...OLDER } : ACCOUNT;
  for (const [parameter, value] of Object.entries(account)) device.set(device.code(parameter as Parameter), value);
  for (const email of EMAILS) store(device, email);
};

function store(device: DeviceState, { place, recipient, subject, condition, minutes, body }: Email): void {
  device.set(device.code('EMAIL1_RECIPIENT1', place), recipient);
  device.set(device.code('EMAIL1_SUBJECT1', place), subject);
  device.set(device.code('EMAIL1_CONDITION', place), condition);
  device.set(device.code('EMAIL1_TIMEDURATION', place), minutes);
  // The text is kept in two parts, cut after 32 characters even within a placeholder: the 50
  // characters of the sensor text become 32 and 18. A shorter text leaves the second part empty.
  device.set(device.code('EMAIL1_BODY1', place), body.slice(0, 32));
  device.set(device.code('EMAIL1_BODY2', place), body.slice(32));
}
