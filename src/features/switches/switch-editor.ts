import { inject, Injectable, signal } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { EMPTY, forkJoin, map, type Observable } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { deviceText, shownIf, wholeNumber, within } from '@app/forms';
import { CURRENT_DEVICE } from '@app/services/current-device';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { knowsSockets } from './switch-codes';
import { EMPTY_CHANNEL, type SwitchchannelPara } from './switch-model';
import { switchProvider } from './switch.provider';

/** As many as its bits in the device can hold. */
const BLACKOUT_DELAYS = { min: 0, max: 31 };

/** The switch channel that a page edits. */
@Injectable()
export class SwitchEditor extends DeviceRecordEditor<SwitchchannelPara> {
  private readonly device = inject(CURRENT_DEVICE).get();
  private readonly provider = switchProvider(this.device);

  readonly limits = getValidationParas(this.device).switchChannel;
  readonly isSocketKnown = !!this.device && knowsSockets(this.device);
  /** What the channel can follow, and the feeders that can switch it off. */
  readonly switchFunctions = signal<readonly SwitchFunction[]>([]);
  readonly feeders = signal<readonly number[]>([]);

  readonly form = this.formFor(
    schema<SwitchchannelPara>((row) => {
      deviceText(row.description, () => this.limits.descriptionMaxLength);
      within(row.BlackoutDelay, () => BLACKOUT_DELAYS);
      wholeNumber(row.BlackoutDelay);
      shownIf(row, () => this.isSocketKnown, [row.description]);
      shownIf(row, () => this.feeders().length > 0, [row.feedingShutOff]);
    }),
  );

  constructor() {
    super(EMPTY_CHANNEL);
  }

  protected override read(maxAge: MaxAge): Observable<SwitchchannelPara> {
    if (!this.provider) return EMPTY;
    return forkJoin([
      this.provider.getParasViewConnector(this.index, false, maxAge),
      this.provider.getSwitchFunctions(),
      this.provider.getFeeders(),
    ]).pipe(
      map(([channel, functions, feeders]) => {
        this.switchFunctions.set(functions);
        this.feeders.set(feeders);
        return channel;
      }),
    );
  }

  protected override write(channel: SwitchchannelPara, changes: Partial<SwitchchannelPara>): Observable<true> {
    return this.provider?.setParasViewConnector(channel, changes) ?? EMPTY;
  }

  protected override live(): Observable<Partial<SwitchchannelPara>>[] {
    return this.provider ? [this.provider.connectActivityStates(this.copy, 50)] : [];
  }
}
