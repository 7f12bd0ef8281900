import { Injectable } from '@angular/core';
import type { Age } from '@app/feature/device-resources';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { shownIf, wholeNumber, within } from '@app/forms';
import { type Observable, switchMap, timer } from 'rxjs';
import { BRIGHTEST, type MedrixTouchPara } from './touch-display-codes';
import { touchDisplayOf } from './touch-display.provider';

/** Milliseconds that the display is left alone before it is asked for everything. */
const REST = 2500;

const STEPS = { min: 0, max: BRIGHTEST };
const INTERVAL = { min: 60, max: 3600 };

/** The touch display that both tabs edit. */
@Injectable()
export class MedrixTouchTabsProvider extends DeviceRecordEditor<MedrixTouchPara> {
  readonly general = this.formOfTold((row) => {
    within(row.Bright, () => STEPS);
    within(row.Dark, () => STEPS);
    within(row.MeasInterval, () => INTERVAL);
    wholeNumber(row.MeasInterval);
  });
  readonly design = this.formOfTold((row) => {
    shownIf(row, ({ UseUniColorBG }) => !!UseUniColorBG, [row.StandardBGColor]);
    shownIf(row, ({ UseCustomSettings }) => UseCustomSettings, [
      ...[row.MainFontColor, row.UnderButtonFontColor, row.InButtonFontColor, row.ChartFontColor],
      ...[row.ChartGridColor, row.ChartGraphColor, row.RemoteFGColor, row.RemoteBGColor],
    ]);
  });

  constructor() {
    super(touchDisplayOf);
  }

  /** Each value takes half a second: what is known isn't asked for again. */
  override readPage(age: Age = 'known'): void {
    super.readPage(age);
  }

  protected override read(age: Age): Observable<readonly MedrixTouchPara[]> {
    return this.known() ? super.read(age) : timer(REST).pipe(switchMap(() => super.read(age)));
  }
}
