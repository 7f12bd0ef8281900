import { PerhapsTakenError } from '@core/link/errors';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { textCommands } from '@simulator/features/text-commands';
import { expect, it } from 'vitest';
import { connect } from '../../../../tests/connected-device';
import { parseCommandLine } from './command-parser';
import { sendTextCommand } from './text-commands.provider';

const text = (length: number) => 'x'.repeat(length);

it.each([
  ['', 'SYNTAX'],
  ['GE', 'SYNTAX'],
  ['FOO X Y', 'UNKNOWNCOMMAND'],
  ['GETSENSOR ACTVALUE', 'MISSINGWHITESPACE'],
  ['GET ILLUMINATION [0] BRIGHTNESS', 'UNKNOWNFEATURE'],
  ['GET SENSOR[] ACTVALUE', 'MISSINGNUMBER'],
  ['GET SENSOR[1 ACTVALUE', 'MISSINGBRACKET'],
  ['GET SWITCH_CHANNEL[0] ACTSTATE', 'UNKNOWNRESOURCE'],
  ['GET SENSOR[0] ACTVALUE 5', 'SYNTAX'],
  ['SET TIMER[0] TIME', 'MISSINGWHITESPACE'],
  ['SET TIMER[0] TIME 10 20', 'SYNTAX'],
  ['SET TIMER[0] TIME 10,', 'MISSINGNUMBER'],
  ['SET TIMER[0] TIME 1.2.3', 'SYNTAX'],
  ['SET SENSOR[0] DESCRIPTION "Reef', 'MISSINGQUOTATIONMARK'],
  [`SET SENSOR[0] DESCRIPTION "${text(33)}"`, 'MISSINGQUOTATIONMARK'],
])('refuses %j: %s', (line, error) => {
  expect(parseCommandLine(line).result).toBe(`PARSERERROR_${error}`);
});

it.each([
  [
    'get illumination[0] brightness[0]  ',
    { command: 'GET', resource: 'ILLUMINATION', resourceIndex: 0, featureIndex: 0 },
  ],
  ['GET SENSOR ACTVALUE', { resourceIndex: -1, feature: 'ACTVALUE', featureIndex: -1 }],
  ['GET SENSOR[-] ACTVALUE', { resourceIndex: 0 }],
  ['SET TIMER[0] TIME 10 , 20', { number: 10, number2: 20, isText: false }],
  ['SET ILLUMINATION[1] BRIGHTNESS -7.25', { number: -7.25 }],
  ['SET ILLUMINATION[1] BRIGHTNESS 0.7', { number: 0.7 }],
  ['set sensor[0] description "Groß ß"', { text: 'Groß ß', isText: true }],
  [`SET SENSOR[0] DESCRIPTION "${text(32)}"`, { text: text(32) }],
])('reads %j', (line, parts) => {
  expect(parseCommandLine(line)).toMatchObject({ result: 'NOERROR', ...parts });
});

it('sends a line as it was typed, and brings the reply in its place', async () => {
  const { device, simulated, outcome } = await connect('Medrix4', { features: [textCommands] });
  simulated.set(CODES.CODE_MEDRIX4_SENSORPARA1_ACTVALUE, 251);
  expect(await outcome(sendTextCommand(device, 'get Sensor[0] ActValue'))).toBe('251');
  expect(await outcome(sendTextCommand(device, 'SET SENSOR[0] DESVALUE 25'))).toBe('0');
  expect(simulated.writes.map((write) => write.value)).toEqual(['get Sensor[0] ActValue', 'SET SENSOR[0] DESVALUE 25']);
});

it('sends what may start something once, though its answer is lost', async () => {
  const { device, simulated, outcome } = await connect('Medrix4', { features: [textCommands], connectionType: 1 });
  simulated.faults.dropReplies = 1;
  const result = outcome(sendTextCommand(device, 'SET SPECIALFUNCTION[0] STARTACTION 1'), 20);
  expect(await result).toBeInstanceOf(PerhapsTakenError);
  expect(simulated.writes).toHaveLength(1);
});
