import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import {
  NumberRow,
  ReadingRow,
  RowGroup,
  SettingsForm,
  ToggleRow,
  ValueRow,
  WritePermissionRequired,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { verdictWithin } from '@app/widgets/good-range';
import { KHW_PSEUDOSENSORINDEX, SensorType } from '@core/model/sensor-type';
import { CalibrationWizardModal } from '@features/calibration/pages';
import { STOP } from '../analyser-tabs.provider';
import { ActionButtons } from '../parts/action-buttons';
import { AnalyserGauge } from '../parts/analyser-gauge';
import { AnalyserHead } from '../parts/analyser-head';
import { ManualOverride } from '../parts/manual-override';
import { PumpRow } from '../parts/pump-row';
import { ScheduleRows } from '../parts/schedule-rows';
import { TubeVolumeRow } from '../parts/tube-volume-row';
import {
  getStatusString,
  KH_UNIT,
  KHW_DRIVING,
  KHW_STARTACTION as START,
  KHW_STATEMASK,
  khValue,
} from './kh-warden-model';
import { KhWardenTabsProvider } from './kh-warden-tabs.provider';

/** The device calibrates it as if it were one of its sensors. */
const ELECTRODE = {
  resourceIndex: KHW_PSEUDOSENSORINDEX,
  sensorType: SensorType.PH,
  name: 'KHW-pH',
  calibrationDataValue1: 4,
  calibrationDataValue2: 7,
};

const TEXTS = 'WARDEN.GENERAL.MAINTENANCE';

/** How the analyser measures, and what it can be told to do. */
@Component({
  selector: 'app-kh-warden-settings',
  imports: [
    ActionButtons,
    AnalyserGauge,
    AnalyserHead,
    IonButton,
    ManualOverride,
    NumberRow,
    PumpRow,
    ReadingRow,
    RowGroup,
    ScheduleRows,
    SettingsForm,
    ToggleRow,
    TranslatePipe,
    TubeVolumeRow,
    ValueRow,
    WritePermissionRequired,
  ],
  templateUrl: './kh-warden-settings.html',
  styles: ':host { display: contents; }',
})
export class KhWardenSettingsPage {
  protected readonly tabs = inject(KhWardenTabsProvider);
  private readonly modals = inject(Modals);
  protected readonly form = this.tabs.settings;
  /** What the device does, whatever is being edited. */
  protected readonly analyser = computed(() => this.tabs.stored);
  protected readonly value = computed(() => khValue(this.analyser()));
  protected readonly status = computed(() => getStatusString(this.analyser()));
  /** An analyser in trouble says so below: then not all is well, whatever it has measured. */
  protected readonly verdict = computed(() => {
    const { value, good } = this.value();
    const verdict = value !== null && good ? verdictWithin(value, good) : undefined;
    return verdict === 'good' && this.status()?.isTrouble ? undefined : verdict;
  });

  protected readonly hardness = { text: KH_UNIT, decimals: 1 };
  protected readonly measuring = [{ text: 'WARDEN.GENERAL.BTN_MANU_MEASUREMENT', start: START.MEASUREMENT }];
  protected readonly maintenance = [
    { text: `${TEXTS}.BTN_VENT_INTERNAL_TUBE`, start: START.VENTREAGENTTUBE },
    { text: `${TEXTS}.BTN_FLUSH_CELL`, start: START.FLUSHMEASCELL },
    { text: `${TEXTS}.BTN_EMPTY_CELL`, start: START.EMPTYMEASCELL },
    STOP,
  ];
  protected readonly driving = KHW_DRIVING;
  protected readonly outputs = [
    { text: 'WARDEN.GENERAL.DIAGNOSIS.PUMP', bit: KHW_STATEMASK.PUMP },
    { text: 'WARDEN.GENERAL.DIAGNOSIS.VALVE', bit: KHW_STATEMASK.VALVE },
  ];

  /** Shows the electrode's new readings. */
  protected async calibrate(): Promise<void> {
    const inputs = { sensorPagePara: ELECTRODE, expertMode: this.tabs.expertMode() };
    const isSaved = await this.modals.open(CalibrationWizardModal, inputs);
    if (isSaved) this.tabs.refresh();
  }
}
