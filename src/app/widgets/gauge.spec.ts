import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it } from 'vitest';
import { AppLanguage } from '@app/services/app-language';
import { GaugeComponent } from './gauge';

const thresholds = { 0: '#E15959', 24: '#AEE159', 27: '#E15959' };

/** How far the arc turns, what is read, the state's class, and the side beyond the good range. */
async function shown(inputs: object) {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: AppLanguage, useValue: { locale: 'en' } }],
  });
  const fixture = TestBed.createComponent(GaugeComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const gauge: HTMLElement = fixture.nativeElement;
  const arc = gauge.querySelector<SVGElement>('.value');
  const beside = gauge.querySelector('.beside');
  return [
    arc && parseFloat(arc.style.strokeDasharray),
    gauge.querySelector('.figure')!.textContent,
    ['good', 'warning', 'alarm', 'off'].find((name) => gauge.classList.contains(name)),
    beside && (beside.classList.contains('low') ? 'low' : 'high'),
  ];
}

it.each([
  ['half of an arch', { value: 50 }, [126, '50', undefined, null]],
  ['below the scale', { value: 10, min: 15, max: 35, thresholds }, [0, '10', 'alarm', 'low']],
  ['above the scale', { value: 40, min: 15, max: 35, thresholds }, [252, '40', 'alarm', 'high']],
  ['in the good range', { value: 25, min: 15, max: 35, thresholds }, [126, '25', 'good', null]],
  [
    'what the device calls high',
    { value: 25, min: 15, max: 35, thresholds, verdict: 'high' },
    [126, '25', 'alarm', 'high'],
  ],
  [
    'what the device calls good',
    { value: 20, min: 15, max: 35, thresholds, verdict: 'good' },
    [63, '20', 'good', null],
  ],
  ['a scale without length', { value: 5, min: 5, max: 5 }, [0, '5', undefined, null]],
  ['a shown 0', { value: 1, displayValue: 0 }, [2.52, '0', undefined, null]],
  ['no reading', { value: 20, displayValue: '---', thresholds }, [null, '---', undefined, null]],
  ['no value', { value: null, thresholds }, [null, '---', undefined, null]],
  ['switched off', { value: 20, disabled: true, thresholds }, [null, 'SHARED.SWITCH_STATE.OFF', 'off', null]],
])('shows %s', async (_, inputs, expected) => {
  expect(await shown(inputs)).toEqual(expected);
});
