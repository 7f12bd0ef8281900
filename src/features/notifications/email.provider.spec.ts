import type { QuarvDevice } from '@core/model/quarv-device';
import { emails } from '@simulator/features';
import { NotSavedError } from '@core/link/errors';
import { expect, it } from 'vitest';
import { connect, connectController } from '../../../tests/connected-device';
import { type EMailPara, type EmailSettingsPara, EMPTY_EMAIL, isFree } from './email-model';
import { emailNotificationsOf } from './email.provider';
import { NoPlaceError } from './notification-places';

const one = { resourceIndex: 0 };
const RECIPIENT = 897;
const codeOf = (place: number, offset = 0) => RECIPIENT + offset + 1000 * place;

async function open(model: 'Medrix4' | 'Medrix3' = 'Medrix4', firmwareVersion = 753) {
  const connected = await connect(model, { features: [emails], firmwareVersion });
  const { device, simulated, outcome } = connected;
  const notifications = emailNotificationsOf(device);
  const read = () => outcome(notifications.read(one, 'all', 'now'));
  const record = await read();
  const save = async (changes: Partial<EMailPara>) => {
    simulated.writes.length = 0;
    const result = await outcome(notifications.write(record, changes));
    return result === true ? simulated.writes.map(({ code, value }) => `${code}: ${value}`) : result;
  };
  /** The places, with these e-mails in theirs. */
  const withEmails = (...changed: Partial<EmailSettingsPara>[]) => ({
    emailSettings: record.emailSettings.map((email) => ({
      ...email,
      ...changed.find(({ resourceIndex }) => resourceIndex === email.resourceIndex),
    })),
  });
  return { ...connected, record, read, save, withEmails };
}

it.each([
  ['Medrix4', 753, { host: 'smtp.example', requiresAuthentication: true, encrypted: true }],
  ['Medrix3', 650, { host: '192.168.0.1', requiresAuthentication: true, encrypted: false }],
  ['Medrix3', 603, { host: '192.168.0.1', requiresAuthentication: null, encrypted: null }],
] as const)('reads the account and the e-mails of a %s with firmware %s', async (model, firmware, account) => {
  const { record } = await open(model, firmware);
  expect(record).toMatchObject({ ...account, port: 587, authUser: 'owner', senderName: 'Reef tank' });
  expect(record.emailSettings).toHaveLength(8);
  expect(record.emailSettings.filter((email) => !isFree(email))).toMatchObject(
    [
      { resourceIndex: 0, subject: 'Alarm', conditionSource: 4, conditionTrigger: 0, body: /REPE\$\$\n$/ },
      { resourceIndex: 2, subject: 'Good morning', conditionSource: 1, conditionTrigger: 3, sendTimeDuration: 480 },
    ].map(({ body, ...email }) => ({ ...email, ...(body && { body: expect.stringMatching(body) }) })),
  );
});

it('writes only what has changed, and lets the controller use it', async () => {
  const { save, withEmails } = await open();
  const apply = '10456: 0';
  expect(await save({ senderName: 'Tank' })).toEqual(['10686: Tank', apply]);
  expect(await save({ host: '10.0.0.1' })).toEqual(['10680: ', '10681: 167772161', apply]);
  expect(await save({ host: '10.0.0.256' })).toEqual(['10680: 10.0.0.256', '10681: 0', apply]);
  expect(await save({ encrypted: false })).toEqual(['10687: 3', apply]);
  expect(await save(withEmails({ resourceIndex: 2, conditionTrigger: 2 }))).toEqual([apply, `${codeOf(2, 1)}: 258`]);
  const deleted = await save(withEmails({ ...EMPTY_EMAIL, resourceIndex: 0 }));
  expect(deleted).toEqual([apply, `${codeOf(0, 1)}: 0`, `${codeOf(0)}: `]);
});

it('keeps every blank of a long text, and nothing of what its place has held', async () => {
  const { save, read, withEmails } = await open();
  const subject = `${'s'.repeat(31)} ${' '.repeat(2)}end`;
  const body = `${'b'.repeat(32)} ${'c'.repeat(221)}\n`;
  const email = { ...EMPTY_EMAIL, resourceIndex: 5, recipient: 'a@example.com', subject, body };
  await save(withEmails(email));
  expect((await read()).emailSettings[5]).toEqual(email);
});

it('leaves alone what another phone has put into a place meanwhile', async () => {
  const { simulated, read, save, withEmails } = await open();
  for (const place of [1, 2]) simulated.set(codeOf(place), 'other@example.com');
  const mine = { ...EMPTY_EMAIL, recipient: 'me@example.com', subject: 'Mine' };
  await save(withEmails({ ...mine, resourceIndex: 1 }, { ...EMPTY_EMAIL, resourceIndex: 2 }));
  const recipients = (await read()).emailSettings.map(({ recipient }) => recipient);
  expect(recipients.slice(0, 4)).toEqual([
    'owner@example.com',
    'other@example.com',
    'other@example.com',
    mine.recipient,
  ]);
  for (let place = 0; place < 8; place++) simulated.set(codeOf(place), 'other@example.com');
  expect(await save(withEmails({ ...mine, resourceIndex: 1 }))).toBeInstanceOf(NoPlaceError);
});

it('fails without an answer on who gets an e-mail', async () => {
  const { simulated, read } = await open();
  simulated.faults.refuse.add(codeOf(3));
  expect(await read()).toBeInstanceOf(Error);
});

it('shows what it can of an e-mail, leaves alone the rest, and moves only what is whole', async () => {
  const { device, simulated, outcome, read } = await open();
  const [flag, subject] = [codeOf(2, 3), codeOf(2, 4)];
  simulated.faults.refuse.add(flag).add(subject);
  const record = await read();
  const morning = record.emailSettings[2]!;
  expect(morning).toMatchObject({ subject: null, appendStatusReport: null, conditionSource: 1, sendTimeDuration: 480 });
  const save = (email: EmailSettingsPara) =>
    outcome(
      emailNotificationsOf(device).write(record, {
        emailSettings: record.emailSettings.with(email.resourceIndex, email),
      }),
    );
  expect(await save({ ...morning, sendTimeDuration: 540 })).toBe(true);
  expect(simulated.get(codeOf(2, 2))).toBe(540);
  simulated.set(codeOf(2), 'other@example.com');
  expect(await save({ ...morning, sendTimeDuration: 600 })).toBeInstanceOf(NotSavedError);
  // A new one does without what the firmware lacks.
  simulated.faults.refuse.add(codeOf(1, 3));
  const added = { ...EMPTY_EMAIL, resourceIndex: 1, recipient: 'new@example.com', subject: 'New' };
  expect(await save(added)).toBe(true);
});

it('loses nothing that two phones save in turn over a bad link', async () => {
  const { device, join, simulated, outcome } = await connectController(undefined, { features: [emails] });
  const phones = [device, join()];
  for (const phone of phones) await outcome(phone.loadDetailedSystemInformation(), 20);
  const known = new Map(['Alarm', 'Good morning'].map((subject) => [subject, 0]));
  const open = (phone: QuarvDevice) => outcome(emailNotificationsOf(phone).read(one, 'all', 'now'), 30);
  let random = 7;
  const any = (count: number) => (random = (random * 48271) % 2147483647) % count;
  for (let round = 0; round < 10; round++) {
    // Both have read before one of them saves.
    const records = [await open(phones[0]!), await open(phones[1]!)];
    for (const [i, record] of records.entries()) {
      const places = record.emailSettings;
      const used = places.filter((email) => !isFree(email));
      const free = places.find(isFree);
      const isNew = !!free && (used.length < 3 || (any(2) === 0 && used.length < 6));
      const old = used[any(Math.max(used.length, 1))];
      const { resourceIndex } = isNew ? free : old!;
      const subject = `Round ${round} of ${i}`;
      const isDeleted = !isNew && any(2) === 0;
      const email = isDeleted
        ? { ...EMPTY_EMAIL, resourceIndex }
        : { ...(isNew ? EMPTY_EMAIL : old!), resourceIndex, recipient: 'a@example.com', subject };
      const emailSettings = places.map((place) => (place.resourceIndex === resourceIndex ? email : place));
      simulated.faults[any(2) ? 'dropRequests' : 'dropReplies'] = any(3);
      expect(await outcome(emailNotificationsOf(phones[i]!).write(record, { emailSettings }), 60)).toBe(true);
      if (!isNew) known.delete(old!.subject!);
      if (!isDeleted) known.set(subject, round);
    }
    const held = (await open(device)).emailSettings.filter((email) => !isFree(email)).map(({ subject }) => subject);
    expect(held.sort()).toEqual([...known.keys()].sort());
  }
});
