import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { expect, it } from 'vitest';
import { BoardEditor } from './board-editor';

interface Choices {
  items: () => readonly { value: string; subName?: string }[];
}

it('names what people choose from as a slow device tells it meanwhile, and hides nothing that was found since', async () => {
  let choices: Choices | undefined;
  let close: (chosen: string[]) => void = () => undefined;
  const open = (_: unknown, inputs: Choices) => {
    choices = inputs;
    return new Promise<string[]>((resolve) => (close = resolve));
  };
  const devices = { getDeviceTiles: () => [], updateDeviceTiles: () => undefined };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Modals, useValue: { open } },
      { provide: Alerts, useValue: {} },
      { provide: LoggingProvider, useValue: { log: () => undefined } },
      { provide: QuarvManagedDevicesProvider, useValue: devices },
    ],
  });
  const board = TestBed.runInInjectionContext(() => new BoardEditor(signal([]), () => undefined));
  const sensor = (index: number, subName: string) => ({ index, name: `Sensor ${index}`, subName, visible: true });
  board.items.set({ sensors: { 0: sensor(0, 'Old'), 1: sensor(1, 'Sump') } });

  const chosen = board.editTileItems('sensors');
  board.items.set({ sensors: { 0: sensor(0, 'Reef'), 1: sensor(1, 'Sump'), 2: sensor(2, 'Pond') } });
  expect(choices?.items().map(({ subName }) => subName)).toEqual(['Reef', 'Sump']);
  close(['0']);
  await chosen;
  expect(board.items()['sensors']).toEqual({
    0: sensor(0, 'Reef'),
    1: { ...sensor(1, 'Sump'), visible: false },
    2: sensor(2, 'Pond'),
  });
});
