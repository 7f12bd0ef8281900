/*
 * Shows the settings of a controller's own display in a form. The editor reads the record, which
 * already brings choices by number; once it is known, the names that people gave are read beside
 * it and replace those choices kind by kind. So the page can be used before the names have
 * arrived.
 */
import { Component, computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { DisplayBrightnessRows } from '@app/feature/display-brightness-rows';
import { readBeside } from '@app/feature/read-beside';
import { type Choice, NumberRow, RowGroup, SelectRow, SettingsForm, TextRow } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { EMPTY, type Observable, switchMap } from 'rxjs';
import type { Offered } from './display-codes';
import { DisplayEditor } from './display-editor';
import { DisplayItems } from './display-items';

/** What a controller's own display shows, how bright it is, and how it greets. */
@Component({
  selector: 'app-display',
  imports: [DisplayBrightnessRows, NumberRow, PageHeader, RowGroup, SelectRow, SettingsForm, TextRow, TranslatePipe],
  providers: [DisplayEditor],
  templateUrl: './display-page.html',
  styles: `
    p {
      margin: var(--app-gap) 0 var(--app-pad);
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
  `,
})
export class DisplayPage {
  /**
   * Has to stand before the fields below: the form, the names and the offered choices all use it
   * while they are set up or later.
   */
  protected readonly editor = inject(DisplayEditor);
  protected readonly form = this.editor.form;
  /** After the settings, since on a slow link all names take a minute. */
  private readonly named = readBeside(this.readNames(), {});
  /**
   * The later spread wins, so a kind with names replaces its numbered list. Kinds not yet named,
   * and the other items, which never get names, keep what the record offers.
   */
  protected readonly offered = computed(() => ({ ...this.editor.copy().offered, ...this.named() }));
  /**
   * The position is the value that is stored: 0 for ALWAYS, 1 for ROTATE, 2 for NEVER.
   */
  protected readonly datetimeModes = ['ALWAYS', 'ROTATE', 'NEVER'].map((name, value): Choice<number> => ({
    value,
    text: `DISPLAY.DATETIME_MODES.${name}`,
  }));
  protected readonly items = [
    { kind: 'illuminationList', label: 'DISPLAY.ILLUMINATION_SELECT' },
    { kind: 'sensorsList', label: 'DISPLAY.SENSORS_SELECT' },
    { kind: 'dosingList', label: 'DISPLAY.DOSING_SELECT' },
    { kind: 'miscList', label: 'DISPLAY.MISC_SELECT' },
  ] as const;

  constructor() {
    this.editor.readPage();
  }

  /**
   * Runs from a field initialiser, since both inject() and toObservable() need the injection
   * context.
   */
  private readNames(): Observable<Offered> {
    const [items, device] = [inject(DisplayItems), inject(DEVICE)];
    return toObservable(this.editor.known).pipe(switchMap((isKnown) => (isKnown ? items.namedBy(device) : EMPTY)));
  }
}
