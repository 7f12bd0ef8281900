/*
 * Runs the editor of the general settings against a simulated device, from the first reading to
 * the words that go out. The helper open() connects a model, lets the test prepare it, opens the
 * editor and returns functions to set fields and to list what was written. The tests then change
 * fields, save, wait and compare the writes. The order of the writes counts too, so the lists of
 * codes follow the order of the rows in the table.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Visit } from '@app/navigation/navigation';
import { page } from '@app/navigation/page';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { AlarmProvider } from '@app/shell/alerts/alarm-provider';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { general } from '@simulator/features/general';
import dayjs from 'dayjs';
import { expect, it, vi } from 'vitest';
import { connect } from '../../../tests/connected-device';
import type { GeneralParas } from './general-codes';
import { GeneralEditor } from './general-editor';
import { MasterBrightness } from './master-brightness';

/**
 * The callback runs after connecting but before the editor reads, so that words and faults which a
 * test puts into the simulated device are there at the first reading.
 */
async function open(
  model: Parameters<typeof connect>[0],
  before: (device: Awaited<ReturnType<typeof connect>>) => void = () => undefined,
) {
  const connected = await connect(model, { features: [general] });
  const { device, simulated, wait } = connected;
  before(connected);
  const overlay = { present: () => () => undefined };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      GeneralEditor,
      MasterBrightness,
      { provide: DEVICE, useValue: device },
      { provide: Visit, useValue: new Visit(page('general-test', async () => GeneralEditor)) },
      {
        provide: OverlaysProvider,
        useValue: { loadingMessage: overlay, saveChangesMessage: overlay, changesSavedToast: vi.fn() },
      },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  // The same parameter can have another code in another family, so tests name the parameter and
  // look its code up for the connected device.
  const code = (parameter: string) => codeOfParameter(device.family, parameter as Parameter);
  const editor = TestBed.inject(GeneralEditor);
  editor.open();
  // Gives the first reading time to end: before it, the form doesn't know which fields the device
  // has.
  await wait(2000);
  // The cast to one field name only satisfies the compiler; each key of the changes reaches its
  // own field, whatever its type.
  const set = (changes: Partial<GeneralParas>) => {
    for (const [field, value] of Object.entries(changes))
      editor.form[field as 'timezone']().controlValue.set(value as number);
  };
  return { ...connected, editor, code, set, values: () => simulated.writes.map(({ value }) => value) };
}

/** Another value of each field that its row takes. */
const OTHERS: Partial<GeneralParas> = {
  ...{ timezone: -3, mesMeszChange: false, changeTime: 3, language: 0, keySound: false, displayColorMode: 1 },
  ...{ alarmBeepMode: 1, alarmBeepStartTime: '2027-01-01T10:10:00Z', alarmBeepEndTime: '2027-01-01T11:11:00Z' },
  ...{ time: '2027-01-01T12:12:00Z', date: '2027-05-05T00:00:00Z' },
  ...{ locLatitude: 10, locLatitude_Dropdownlist: 1, locLongitude: 20, locLongitude_Dropdownlist: 1 },
  ...{ logoBrightness: 10, logoMode: 3, operationMode: 'master', wirelessAddress: 9, wirelessChannel: 13 },
  ...{ timeOffset: -5, disableKeypad: true, displayBrightness: 44, displayDarken: 11 },
  ...{ displayDarkenStart: '2027-01-01T22:22:00Z', displayDarkenEnd: '2027-01-01T05:05:00Z' },
  ...{ ambientLightBrightness: 9, ambientLightDarken: 2, ambientLightMode: 2, ambientLightMedrixStatus: 1 },
  ...{ ambientLightDarkenStart: '2027-01-01T22:22:00Z', ambientLightDarkenEnd: '2027-01-01T05:05:00Z' },
  ambientLightConstColor: '#ff0000',
};

const ALARM = 'ALARMBEEPMODE ALARMBEEPSTARTTIME ALARMBEEPENDTIME';
const PLACE = 'LOC_LATITUDE LOC_LONGITUDE';
const CLOCK = 'TIME DATE TIMEZONE';
/**
 * Keeps the order of the rows in the table, since the test compares the writes as a list. A row
 * moved there has to move here as well.
 */
const LARGE = `${ALARM} ${PLACE} CHANGETIME MESMESZ_CHANGE USERINTERFACE ${CLOCK} RGBLEDSETTINGS`;
const DOSER = `${ALARM} CHANGETIME MESMESZ_CHANGE ${CLOCK} RGBLEDSETTINGS MASTERSLAVEMODE`;
const RADIO = 'WIRELESS_MODE WIRELESS_ADDRESS_CHANNEL';

// Sets each shown field to another value and expects one write per row that the model has, in the
// order of the table. The source of the time is left out of the values on purpose of the outcome:
// with one, the save would drop TIME and DATE.
it.each([
  ['Medrix4', LARGE],
  ['Medrix3', LARGE],
  ['MedrixMini', `${ALARM} CHANGETIME MESMESZ_CHANGE USERINTERFACE ${CLOCK}`],
  ['Roder2', DOSER],
  ['Zuzud3', DOSER],
  [
    'KQ7',
    `${PLACE} USERINTERFACE TIME DATE DISPLAY_DARKSTARTTIME DISPLAY_DARKENDTIME DISPLAY_BRIGHT DISPLAY_DARK
     ILLUMINATIONTIMEOFFSETMASTER DISABLECAPTOUCH ${RADIO}`,
  ],
  [
    'KQ8',
    `${PLACE} MESMESZ_CHANGE ${CLOCK} AMBIENTLIGHT_DARKSTARTTIME AMBIENTLIGHT_DARKENDTIME AMBIENTLIGHT_PROPERTIES
     AMBIENTLIGHT_CONSTCOLOR AMBIENTLIGHT_BRIGHT AMBIENTLIGHT_DARK ILLUMINATIONTIMEOFFSETMASTER ${RADIO}`,
  ],
] as const)('shows and saves what a %s has', async (model, parameters) => {
  const { editor, simulated, code, set, wait } = await open(model);
  const isShown = (field: string) => !editor.form[field as 'timezone']().hidden();
  // Hidden fields stay untouched, so a row that wrongly appears or disappears for a model shows up
  // as a code too many or too few.
  set(Object.fromEntries(Object.entries(OTHERS).filter(([field]) => isShown(field))));
  expect(editor.savable()).toBe(true);
  editor.writePage();
  await wait(2000);
  // The lists wrap over several lines for some models, hence the split at any run of white space.
  expect(simulated.writes.map((write) => write.code)).toEqual(parameters.split(/\s+/).map(code));
  expect(editor.changed()).toBe(false);
});

// Each case gives the words before, the changes and the writes expected. 52.57 degrees south is
// cut to 525 tenths and negated. 13 is language 1 plus bits 2 and 3, so language 3 makes 15; 6
// with language 0 leaves 4. 896 is mode 3 and byte 128, which reads as 50 percent and goes back as
// 127, so mode 2 gives 512 + 127 = 639. 5125 is channel 20 and address 5, so channel 12 gives 12 *
// 256 + 5 = 3077. 199 keeps its upper bits, 192, and gets mode 2: 194.
it.each<[Parameters<typeof connect>[0], word: Record<string, number>, Partial<GeneralParas>, number[]]>([
  ['Medrix4', {}, { locLatitude: 52.57, locLatitude_Dropdownlist: 1 }, [-525]],
  ['Medrix4', { USERINTERFACE: 13 }, { language: 3 }, [15]],
  ['MedrixMini', { USERINTERFACE: 6 }, { language: 0 }, [4]],
  ['Medrix4', { RGBLEDSETTINGS: 896 }, { logoMode: 2 }, [639]],
  ['KQ7', { WIRELESS_ADDRESS_CHANNEL: 5125 }, { wirelessChannel: 12 }, [3077]],
  ['KQ8', { AMBIENTLIGHT_PROPERTIES: 199 }, { ambientLightMode: 2 }, [194]],
  // A clock that has a source isn't set by hand.
  ['Medrix4', {}, { time: '2027-01-01T12:12:00Z', autoTimesetSource: 2 }, [2]],
])('leaves alone what shares a word: %s %j %j', async (model, words, changes, values) => {
  const opened = await open(model, ({ device, simulated }) => {
    for (const [parameter, word] of Object.entries(words))
      simulated.set(codeOfParameter(device.family, parameter as Parameter), word);
  });
  opened.set(changes);
  opened.editor.writePage();
  await opened.wait(2000);
  expect(opened.values()).toEqual(values);
});

// 5120 is channel 20 with address 0, which is below the limits. The refused longitude is hidden,
// the address is invalid, and still the latitude alone goes out, as 48 * 10 = 480.
it('opens when the device refuses a setting, and saves beside one that is out of its limits', async () => {
  const { editor, set, values, wait } = await open('KQ7', ({ device, simulated }) => {
    simulated.faults.refuse.add(codeOfParameter(device.family, 'LOC_LONGITUDE'));
    simulated.set(codeOfParameter(device.family, 'WIRELESS_ADDRESS_CHANNEL'), 5120);
  });
  expect([editor.form.locLongitude().hidden(), editor.form.wirelessAddress().valid()]).toEqual([true, false]);
  set({ locLatitude: 48 });
  editor.writePage();
  await wait(2000);
  expect(values()).toEqual([480]);
});

it('takes back the alert about the clock once the clock is right', async () => {
  const { device, editor, set, wait } = await open('Medrix4', ({ simulated }) => (simulated.clockOffset = 120));
  const alarms = TestBed.inject(AlarmProvider);
  // Puts the known offset of the clock two hours out by hand, so that the comparison raises its
  // alert. Only a new reading of the clock after the save can correct this value.
  device.timeOffsetToLocalTimeInSeconds = 7200;
  alarms.compareClocks();
  expect(alarms.alerts()).toHaveLength(1);
  // The device keeps time of day and day in two parameters, so both are set from the present
  // moment.
  set({ time: dayjs().format(), date: dayjs().format() });
  editor.writePage();
  await wait(2000);
  expect(alarms.alerts()).toEqual([]);

  // From another time zone, and by a source that needs a moment.
  set({ autoTimesetSource: 2, timezone: 5 });
  editor.writePage();
  // With a source the editor compares at once and again 10 seconds later; 12 seconds cover the
  // save and both comparisons.
  await wait(12_000);
  // Time zone 5 has to arrive as an offset of 5 * 3600 = 18000 seconds, read back from the device.
  expect([alarms.alerts().length, device.utcOffsetInSeconds]).toEqual([1, 5 * 3600]);
});

// Follows one slider through holding, releasing, a change from elsewhere and a refusal. Values go
// out in tenths of a percent, so 51 percent is 510.
it('lets the brightness of a luminaire follow the finger, whatever another phone sets meanwhile', async () => {
  const { simulated, code, values, wait } = await open('KQ8');
  const brightness = TestBed.inject(MasterBrightness);
  const slider = brightness.form.percent;
  const tell = (tenths: number) => simulated.set(code('MASTERBRIGHTNESS'), tenths);
  const shown = () => slider().value();
  await wait(1500);
  expect(shown()).toBe(100);

  brightness.isLocked.set(false);
  brightness.isHeld.set(true);
  // Forty steps, from 90 to 51, come 200 ms apart, less than the 250 ms for which the finger must
  // rest. So nothing is written during the move, and the 800 that the luminaire tells doesn't pull
  // the slider to 80.
  for (let percent = 90; percent > 50; percent--) {
    slider().controlValue.set(percent);
    tell(800);
    await wait(200);
    expect(shown()).toBe(percent);
  }
  expect(values()).toEqual([]);
  await wait(1000);
  // Once the finger rests, the last step alone is written.
  expect(values()).toEqual([510]);
  tell(800);
  await wait(2500);
  // The finger is still down, so the reading of 80 percent is remembered but doesn't move the
  // slider.
  expect(shown()).toBe(51);
  brightness.isHeld.set(false);
  await wait(2500);
  // The release triggers another look: the luminaire was last read at 80, the slider stands at 51,
  // so 510 is written a second time.
  expect([shown(), values()]).toEqual([51, [510, 510]]);

  // Set again to what it was told last, after another phone has changed it.
  tell(800);
  await wait(2500);
  expect(shown()).toBe(80);
  slider().controlValue.set(51);
  await wait(500);
  // The write must not be skipped because 51 was also the last value sent; what counts is the 80
  // read since then.
  expect(values()).toEqual([510, 510, 510]);

  // A refused value goes back.
  simulated.faults.refuse.add(code('MASTERBRIGHTNESS'));
  // The refused 20 leaves the brightness unknown and frees the slider, so the next reading brings
  // back 51.
  slider().controlValue.set(20);
  await wait(1000);
  simulated.faults.refuse.clear();
  await wait(2500);
  expect(shown()).toBe(51);
});
