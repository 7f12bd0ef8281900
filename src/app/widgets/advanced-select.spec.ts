import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { Modals } from '@app/navigation/modals';
import { advancedSelectItems } from './advanced-select-list';
import { AdvancedSelectModalPage } from './advanced-select-modal';

const fields = {
  itemValueField: 'id',
  itemTextField: 'name',
  itemGroupField: 'kind',
  groupValueField: 'id',
  groupTextField: 'name',
};
const groups = [
  { id: 10, name: 'Pumps' },
  { id: 9, name: 'Sensors' },
];
const items = [
  { id: 'b10', name: 'Return pump', kind: 10 },
  { id: 'b2', name: 'Skimmer', kind: 10 },
  { id: 'x', name: 'Other pump', kind: 99 },
  { id: 'a', name: 'Temperature', kind: 9 },
];

it('sorts by group and key in natural order, those without a group last', () => {
  const keys = (source: object) => advancedSelectItems({ ...fields, items, ...source }).map(({ Key }) => Key);
  expect(keys({ groups })).toEqual(['a', 'b2', 'b10', 'x']);
  expect(keys({ groupValueField: undefined })).toEqual(['a', 'b2', 'b10', 'x']);
  expect(keys({ groups: [] })).toEqual(['a', 'b2', 'b10', 'x']);
});

it('ticks only what a search shows, and answers everything that is ticked', async () => {
  const close = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: Modals, useValue: { close } }],
  });
  const fixture = TestBed.createComponent(AdvancedSelectModalPage);
  for (const [name, value] of Object.entries({ items, groups, fields, values: ['a', 'gone'] })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const headers = () => [...page.querySelectorAll('.head button')].map((button) => button.textContent!.trim());
  expect(headers()).toEqual(['Sensors', 'Pumps']);

  const search = page.querySelector('ion-searchbar')!;
  search.dispatchEvent(new CustomEvent('ionInput', { detail: { value: 'PUMP' } }));
  await fixture.whenStable();
  expect(headers()).toEqual(['Pumps']);

  const pumps = page.querySelector('.head ion-checkbox')!;
  pumps.dispatchEvent(new CustomEvent('ionChange', { detail: { checked: true } }));
  await fixture.whenStable();
  page.querySelector<HTMLElement>('ion-footer ion-button')!.click();
  expect(close).toHaveBeenCalledWith(['a', 'b10']);
});
