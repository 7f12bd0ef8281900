import type { CodeRow } from '@app/feature/code-row';
import { providerFor } from '@app/feature/provider-for';
import { followRecord, installedResources, loadLayouts, readRecord, writeRecord } from '@app/feature/records';
import { type SwitchFunction, switchFunctions } from '@app/feature/switch-functions';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { isController } from '@core/model/family';
import type { QuarvDevice } from '@core/model/quarv-device';
import { controllerSensors } from '@features/sensors/sensor.provider';
import { map, type Observable, of, switchMap } from 'rxjs';
import { ManualMode } from './manual-mode';
import * as codes from './switch-codes';
import { EMPTY_CHANNEL, type SwitchchannelPara } from './switch-model';

/** The switch channels of a controller. */
export class QuarvDeviceProviderSwitchchannelsAndFunctions {
  readonly manualMode: ManualMode;

  constructor(private readonly quarvdev: QuarvDevice) {
    this.manualMode = new ManualMode(quarvdev);
  }

  /** The indexes of all channels. */
  getInstalledResources(): Observable<number[]> {
    return of(Array.from({ length: this.quarvdev.m_SwitchchannelsCount }, (_, index) => index));
  }

  /** Reads one channel: all of it, or what lists and tiles show. */
  getParasViewConnector(resourceIndex: number, short = false, maxAge: MaxAge = false): Observable<SwitchchannelPara> {
    const rows = short ? codes.overviewRows : codes.allRows;
    return this.read(resourceIndex, rows(this.quarvdev), maxAge);
  }

  /** Reads what lists and tiles show of a channel, and what drives it. */
  loadSwitchchannelAndFunctions(resourceIndex: number): Observable<SwitchchannelPara> {
    return this.read(resourceIndex, [...codes.overviewRows(this.quarvdev), codes.FUNCTION]);
  }

  setParasViewConnector(channel: SwitchchannelPara, changes: Partial<SwitchchannelPara>): Observable<true> {
    return this.loadCodeOffsets().pipe(
      switchMap(() =>
        writeRecord(this.quarvdev, codes.allRows(this.quarvdev), channel.resourceIndex, channel, changes),
      ),
    );
  }

  /** The channel's state and current, and unless `short` its operating hours. */
  connectActivityStates(
    channel: () => SwitchchannelPara,
    period = 100,
    short = false,
  ): Observable<Partial<SwitchchannelPara>> {
    const rows = [...codes.stateRows(this.quarvdev), ...(short ? [] : [codes.OPERATING_HOURS])];
    return this.loadCodeOffsets().pipe(
      switchMap(() => followRecord(this.quarvdev, rows, channel().resourceIndex, channel, period)),
    );
  }

  /** What can drive a channel. */
  getSwitchFunctions(): Observable<SwitchFunction[]> {
    const sensors = controllerSensors(this.quarvdev)?.getInstalledResources() ?? of([]);
    return sensors.pipe(map((sensors) => switchFunctions(this.quarvdev, sensors)));
  }

  /** The feeders whose feeding can switch a channel off. */
  getFeeders(): Observable<number[]> {
    if (!codes.supportsFeedingShutOff(this.quarvdev)) return of([]);
    return installedResources(this.quarvdev, 'm_FeederResourceInfo');
  }

  private read(
    resourceIndex: number,
    rows: readonly CodeRow<SwitchchannelPara>[],
    maxAge: MaxAge = false,
  ): Observable<SwitchchannelPara> {
    return this.loadCodeOffsets().pipe(
      switchMap(() => readRecord(this.quarvdev, rows, resourceIndex, { ...EMPTY_CHANNEL, resourceIndex }, maxAge)),
    );
  }

  private loadCodeOffsets(): Observable<unknown> {
    return loadLayouts(this.quarvdev, ['m_SwitchchannelsAndFunctionsResourceInfo']);
  }
}

/** Only controllers have switch channels. */
export const switchProvider = providerFor(QuarvDeviceProviderSwitchchannelsAndFunctions, isController);
