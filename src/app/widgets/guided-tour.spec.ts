import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { Modals } from '@app/navigation/modals';
import { TextLinks } from '@app/navigation/text-links';
import { DEFAULT_SETTINGS } from '@app/services/app-settings';
import { SettingsProvider } from '@app/services/settings';
import { GuidedTour } from './guided-tour';
import { MarkupText } from './markup-text';

it('shows a tour at the first visit only, and leaves those of other pages to come', () => {
  const settings = { ...DEFAULT_SETTINGS };
  const saveValue = (key: 'ShowTour', value: typeof settings.ShowTour) => Object.assign(settings, { [key]: value });
  TestBed.configureTestingModule({
    providers: [
      { provide: SettingsProvider, useValue: { allSettings: () => settings, saveValue } },
      { provide: Modals, useValue: {} },
    ],
  });
  const tour = TestBed.inject(GuidedTour);
  expect([tour.isFirstVisit('Webcam'), tour.isFirstVisit('Webcam'), tour.isFirstVisit('IONW')]).toEqual([
    true,
    false,
    true,
  ]);
});

@Component({
  imports: [MarkupText],
  template: `<p markup="HELP" [values]="{ name: '<img src=x> & co' }"></p>`,
})
class Help {}

it('shows a name from outside as text within a text that holds markup, and never follows its links', () => {
  const open = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService({ lang: 'en' }), { provide: TextLinks, useValue: { open } }],
  });
  TestBed.inject(TranslateService).setTranslation('en', { HELP: '<b>{{name}}</b> <a href="#kbHome"><i>Help</i></a>' });
  const fixture = TestBed.createComponent(Help);
  fixture.detectChanges();
  const text: HTMLElement = fixture.nativeElement.querySelector('p');
  expect([text.querySelector('b')?.textContent, text.querySelector('img')]).toEqual(['<img src=x> & co', null]);

  const tap = new MouseEvent('click', { bubbles: true, cancelable: true });
  text.querySelector('i')!.dispatchEvent(tap);
  expect([tap.defaultPrevented, open.mock.calls]).toEqual([true, [['#kbHome']]]);
});
