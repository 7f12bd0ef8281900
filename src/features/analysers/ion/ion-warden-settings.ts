import { Component, computed, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { PickRow, RowGroup, SettingsForm, ToggleRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { pluralText } from '@app/services/plural-text';
import { supports } from '@core/model/limits/supports';
import { type AnalyserAction, STOP } from '../analyser-tabs.provider';
import { IonWardenSensorPerformanceModal } from '../pages';
import { ActionButtons } from '../parts/action-buttons';
import { AnalyserGauge } from '../parts/analyser-gauge';
import { AnalyserHead } from '../parts/analyser-head';
import { ManualOverride } from '../parts/manual-override';
import { PumpRow } from '../parts/pump-row';
import { ScheduleRows } from '../parts/schedule-rows';
import { TubeVolumeRow } from '../parts/tube-volume-row';
import { getStatusString, IONW_DRIVING, ionValues, isMeasuring } from './ion-warden-model';
import { IonWardenTabsProvider } from './ion-warden-tabs.provider';
import { serialNumberText } from './pel-sensor';
import { SensorPerformance } from './sensor-performance';

const TEXTS = 'WARDEN.GENERAL.MAINTENANCE';
const QUESTIONS = 'WARDEN.ION_WARDEN.MAINTENANCE';

/** How the analyser measures, and what it can be told to do. */
@Component({
  selector: 'app-ion-warden-settings',
  imports: [
    ActionButtons,
    AnalyserGauge,
    AnalyserHead,
    ManualOverride,
    PickRow,
    PumpRow,
    RowGroup,
    ScheduleRows,
    SensorPerformance,
    SettingsForm,
    ToggleRow,
    TranslatePipe,
    TubeVolumeRow,
  ],
  templateUrl: './ion-warden-settings.html',
  styles: `
    :host {
      display: contents;
    }
    .values {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      gap: 4px;
      padding: var(--app-pad) 0;
      /* Three stand side by side, or two where letters are large. */
      --gauge-room: max(33cqi - 6px, min(6.5rem, 48cqi));
    }
  `,
})
export class IonWardenSettingsPage {
  protected readonly tabs = inject(IonWardenTabsProvider);
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  protected readonly form = this.tabs.settings;
  /** What the device does, whatever is being edited. */
  protected readonly analyser = computed(() => this.tabs.stored);
  protected readonly values = computed(() => ionValues(this.analyser(), this.tabs.device));
  protected readonly status = computed(() => getStatusString(this.analyser()));
  protected readonly remaining = computed(() => {
    const { remainingMeasurementTime: minutes } = this.analyser();
    if (!minutes || !isMeasuring(this.status())) return '';
    return pluralText(this.translate.instant('WARDEN.ION_WARDEN.MEASURING'), minutes);
  });
  protected readonly serialNumber = computed(() => serialNumberText(this.tabs.sensor()));

  protected readonly showsPerformance = supports(this.tabs.device, 'ionWarden', 'sensorPerformanceMinFirmware');
  protected readonly measuring: AnalyserAction[] = [{ text: 'WARDEN.GENERAL.BTN_MANU_MEASUREMENT', start: 1 }];
  protected readonly maintenance: AnalyserAction[] = [
    { text: `${TEXTS}.BTN_PREPARE_CELL`, start: 2 },
    { text: `${TEXTS}.BTN_EMPTY_CELL`, start: 3, question: `${QUESTIONS}.CONFIRM_EMPTY_CELL.MESSAGE` },
    ...(supports(this.tabs.device, 'ionWarden', 'primeMeasCellMinFirmware')
      ? [{ text: `${TEXTS}.BTN_PRIME_CELL`, start: 5 }]
      : []),
    ...(supports(this.tabs.device, 'ionWarden', 'testSensorMinFirmware')
      ? [{ text: `${TEXTS}.BTN_TEST_SENSOR`, start: 4, question: `${QUESTIONS}.CONFIRM_TEST_SENSOR.MESSAGE` }]
      : []),
    STOP,
  ];
  protected readonly driving = IONW_DRIVING;
  protected readonly outputs = [{ text: 'WARDEN.GENERAL.DIAGNOSIS.VALVE', bit: 1 }];

  protected showPerformance(): void {
    void this.modals.open(IonWardenSensorPerformanceModal);
  }
}
