import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it } from 'vitest';
import { Visit } from '@app/navigation/navigation';
import { SaveFooter } from './save-footer';
import { WriteAccess } from './write-access';

interface State {
  unsaved: boolean;
  savable: boolean;
  saveFirst?: boolean;
  granted?: boolean;
}

it.each<[what: string, state: State, hint?: string]>([
  ['nothing while nothing has changed', { unsaved: false, savable: false }],
  ['nothing while all can be saved', { unsaved: true, savable: true }],
  ['that an entry is in the way', { unsaved: true, savable: false }, 'SHARED.CHECK_FIRST'],
  ['that before what waits for a save', { unsaved: true, savable: false, saveFirst: true }, 'SHARED.CHECK_FIRST'],
  ['what waits for a save', { unsaved: true, savable: true, saveFirst: true }, 'SHARED.SAVE_FIRST'],
  ['that the device may only be read', { unsaved: true, savable: false, granted: false }, 'SHARED.READ_ONLY'],
])('says %s', async (_, { unsaved, savable, saveFirst = false, granted = true }, hint) => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Visit, useValue: { isUnsaved: () => unsaved } },
      { provide: WriteAccess, useValue: { granted: () => granted } },
    ],
  });
  const footer = TestBed.createComponent(SaveFooter);
  footer.componentRef.setInput('savable', savable);
  footer.componentRef.setInput('saveFirst', saveFirst);
  await footer.whenStable();
  expect(footer.nativeElement.querySelector('.hint')?.textContent).toBe(hint);
});
