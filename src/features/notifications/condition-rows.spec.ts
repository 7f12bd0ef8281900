import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { schema } from '@angular/forms/signals';
import { minutesOf, RecordEditor, timeText, WriteAccess } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { AppLanguage } from '@app/services/app-language';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it } from 'vitest';
import { ConditionRows } from './condition-rows';
import { EMAILCONDISOURCE as SOURCE, EMAILCONDITRIGGER as TRIGGER } from './email-model';

@Component({
  imports: [ConditionRows],
  template: `<app-condition-rows [source]="form.source" [sources]="[]" [trigger]="form.trigger" [time]="form.time" />`,
})
class Notification {
  readonly editor = new RecordEditor({
    source: SOURCE.ALARM as number,
    trigger: TRIGGER.NEW as number,
    time: timeText(0),
  });
  readonly form = this.editor.formFor(schema(() => undefined));
}

it('lets no notification repeat without a pause, but one be sent at midnight', () => {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: WriteAccess, useValue: { granted: () => true } },
      { provide: Modals, useValue: {} },
      { provide: AppLanguage, useValue: { locale: 'en' } },
    ],
  });
  const fixture = TestBed.createComponent(Notification);
  const { editor } = fixture.componentInstance;
  const minutes = () => {
    fixture.detectChanges();
    return minutesOf(editor.copy().time);
  };
  expect(minutes()).toBe(0);
  editor.editFields({ trigger: TRIGGER.SPECIALTIME });
  expect(minutes()).toBe(0);
  const reason = (fixture.nativeElement as HTMLElement).querySelector('app-select-row')!;
  reason.dispatchEvent(new CustomEvent('ionChange'));
  expect(minutes()).toBe(720);
  expect(editor.copy().trigger).toBe(TRIGGER.CYCLIC);
});
