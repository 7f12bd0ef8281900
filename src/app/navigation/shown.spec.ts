import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Tab, TabViews } from '@app/widgets/tab-views';
import { interval } from 'rxjs';
import { expect, it, onTestFinished, vi } from 'vitest';
import { SHOWN, whileShown } from './shown';

/** Follows something for as long as it lives. */
@Component({ selector: 'app-reading', template: '' })
class Reading {
  value = -1;
  readonly following = interval(1000)
    .pipe(whileShown())
    .subscribe((value) => (this.value = value));
}

@Component({
  imports: [Reading, Tab, TabViews],
  template: `
    <app-tab-views [chosen]="tab()">
      <ng-template tab="one"><app-reading /></ng-template>
      <ng-template tab="two"
        ><p>{{ isShown() }}</p></ng-template
      >
    </app-tab-views>
  `,
})
class Page {
  readonly tab = signal('one');
  readonly isShown = inject(SHOWN);
}

it('lets live values rest while their tab or page is covered, and begins anew when it is back', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = signal(true);
  TestBed.configureTestingModule({ providers: [{ provide: SHOWN, useValue: page }] });
  const fixture = TestBed.createComponent(Page);
  fixture.detectChanges();
  const reading: Reading = fixture.debugElement.query(
    ({ componentInstance }) => componentInstance instanceof Reading,
  ).componentInstance;
  const after = (change: () => void) => {
    change();
    TestBed.tick();
    vi.advanceTimersByTime(3000);
    return reading.value;
  };
  expect(after(() => undefined)).toBe(2);
  reading.value = -1;
  expect(after(() => fixture.componentInstance.tab.set('two'))).toBe(-1);
  expect(after(() => fixture.componentInstance.tab.set('one'))).toBe(2);
  reading.value = -1;
  expect(after(() => page.set(false))).toBe(-1);
  expect(after(() => page.set(true))).toBe(2);
});
