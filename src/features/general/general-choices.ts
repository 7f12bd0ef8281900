/*
 * Builds the lists of choices for a device's general settings. The values are the numbers or modes
 * to be stored; the texts are mostly translation keys, and are translated here only where they are
 * put together from parts. Family and firmware decide which entries a device gets.
 */
import type { TranslateService } from '@ngx-translate/core';
import { radioChannels } from '@app/feature/radio-channels';
import type { Choice } from '@app/forms';
import { isDosingPump, isLargeController, isLuminaire } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { OperationMode } from './general-codes';

/** Numbered from 0. */
const choices = (...texts: string[]): Choice<number>[] => texts.map((text, value) => ({ value, text }));
/**
 * Both ends are included: from -12 to 14 makes 27 numbers.
 */
const range = (first: number, last: number): number[] => Array.from({ length: last - first + 1 }, (_, i) => first + i);

/** What the device can be set to. */
export function choicesFor(device: QuarvDevice, translate: TranslateService) {
  const text = (key: string): string => translate.instant(key);
  const SOURCES = 'GENERAL.DROPDOWN_RADIO_CLOCK';
  const MODES = 'GENERAL.RADIO_OPERATION_MODE';
  // A dosing pump has no separate standalone mode to choose: one entry with the value "master"
  // stands for both, so its text is joined from two translations. Other devices get three distinct
  // modes.
  const operationModes: Choice<OperationMode>[] = isDosingPump(device)
    ? [
        { value: 'master', text: `${text(`${MODES}.STANDALONE`)} / ${text(`${MODES}.MASTER`)}` },
        { value: 'slave', text: `${MODES}.EXTENSION` },
      ]
    : [
        { value: 'standalone', text: `${MODES}.STANDALONE` },
        { value: 'master', text: `${MODES}.MASTER` },
        { value: 'slave', text: `${MODES}.SLAVE` },
      ];
  // Values follow from the position, so reordering these would change what is stored for a
  // language.
  const languages = choices(
    'SHARED.LANGUAGES.GERMAN',
    'SHARED.LANGUAGES.ENGLISH',
    'SHARED.LANGUAGES.FRENCH',
    'SHARED.LANGUAGES.SPANISH',
  );
  // Cutting the languages from the end keeps the values of those that remain, 0 and 1. The time
  // sources carry their numbers explicitly, because entries in the middle can be missing: without
  // DCF, NTP is still 2. In the time zones a negative number brings its own sign and the others
  // get a plus, so 0 reads "+0".
  return {
    languages: isLuminaire(device) ? languages.slice(0, 2) : languages,
    // What its modes look like isn't known.
    colorModes: choices('GENERAL.MODE_1', 'GENERAL.MODE_2'),
    ambientModes: choices('GENERAL.MODE_1', 'GENERAL.MODE_2', 'GENERAL.MODE_3'),
    timeSources: [
      { value: 0, text: `${SOURCES}.NONE` },
      ...(isLargeController(device) ? [{ value: 1, text: `${SOURCES}.DCF` }] : []),
      ...(supports(device, 'general', 'ntpMinFirmware') ? [{ value: 2, text: `${SOURCES}.NTP` }] : []),
    ],
    timezones: range(-12, 14).map((value) => ({
      value,
      text: `${text('GENERAL.DROPDOWN_TIMEZONE')} ${value < 0 ? '' : '+'}${value}`,
    })),
    latitudes: choices('GENERAL.NORTH', 'GENERAL.SOUTH'),
    longitudes: choices('GENERAL.EAST', 'GENERAL.WEST'),
    alarmModes: choices(
      'GENERAL.DROPDOWN_ALARM_MODE.OFF',
      'GENERAL.DROPDOWN_ALARM_MODE.ALWAYS',
      'GENERAL.DROPDOWN_ALARM_MODE.TIMEFRAME',
    ),
    logoModes: choices(
      'GENERAL.DROPDOWN_LOGO_MODE.BLINKING',
      'GENERAL.DROPDOWN_LOGO_MODE.NO_BLINKING',
      'GENERAL.DROPDOWN_LOGO_MODE.OFF',
      'GENERAL.DROPDOWN_LOGO_MODE.CONST_BLUE',
      'GENERAL.DROPDOWN_LOGO_MODE.CONST_RED',
      'GENERAL.DROPDOWN_LOGO_MODE.CONST_GREEN',
    ),
    operationModes,
    wirelessChannels: radioChannels(getValidationParas(device).modulesValidationParas.PWCValidationParas),
  };
}
