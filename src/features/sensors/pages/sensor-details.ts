import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import {
  type Choice,
  countedChoices,
  HoursRow,
  NumberRow,
  ReadingRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  TimeRow,
  ToggleRow,
  ValueRow,
  WritePermissionRequired,
} from '@app/forms';
import { toShown } from '@app/forms/unit';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { isMyQuarvConnectionType } from '@core/link/connection-types';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { getSensorDescription } from '@core/model/sensor-descriptions';
import { SensorType } from '@core/model/sensor-type';
import { CalibrationWizardModal } from '@features/calibration/pages';
import { DynamicNominalValueChannelDetailsPage } from '@features/dynamic-nominal-value/pages';
import { SensorSwitchPointsModal } from '../pages';
import { differenceUnit, hysteresisUnit, nominalUnit } from '../sensor-display';
import { SensorGauge } from '../sensor-gauge';
import { isCalibrated } from '../sensor-rules';
import { scaleOf } from '../sensor-scale';
import { SensorTabsProvider } from '../sensor-tabs.provider';
import { SensorMaintenance } from './sensor-maintenance';

/** The settings of a sensor. */
@Component({
  selector: 'app-sensor-details',
  imports: [
    HoursRow,
    IonButton,
    NumberRow,
    ReadingRow,
    RowGroup,
    SelectRow,
    SensorGauge,
    SensorMaintenance,
    SettingsForm,
    TextRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
    WritePermissionRequired,
  ],
  templateUrl: './sensor-details.html',
  styles: `
    :host {
      display: contents;
    }
    ion-button[expand='block'] {
      margin-top: var(--app-gap);
    }
    .hint {
      color: var(--app-soft);
    }
  `,
})
export class SensorDetails {
  protected readonly tabs = inject(SensorTabsProvider);
  protected readonly form = this.tabs.details;
  protected readonly sensor = this.tabs.copy;
  protected readonly isCalibrated = isCalibrated;
  private readonly modals = inject(Modals);
  private readonly navigation = inject(Navigation);
  private readonly numbers = inject(LocaleNumberPipe);

  /** What the device does now, whatever is being edited; only the unit is the chosen one. */
  protected readonly present = computed(() => {
    const { DisplayMode_Unit } = this.sensor();
    return { ...this.tabs.stored, DisplayMode_Unit };
  });
  /** Of a sensor that is switched off nothing is judged. */
  protected readonly scale = computed(() =>
    this.present().Enabled ? scaleOf(this.present(), this.tabs.device) : undefined,
  );
  protected readonly nominal = computed(() => nominalUnit(this.sensor()));
  protected readonly difference = computed(() => differenceUnit(this.sensor()));
  protected readonly hysteresis = computed(() => hysteresisUnit(this.sensor()));
  /** Calibration data stays in the type's first unit. */
  protected readonly base = computed(() => nominalUnit({ ...this.sensor(), DisplayMode_Unit: 0 }));

  protected readonly units = computed(() => {
    const units = getSensorDescription(this.sensor().sensorType)?.pUnit ?? [];
    return units.map((text, value) => ({ value, text }));
  });
  protected readonly signalFilters = numbered(1, 10, 'SENSORS.VIEW_DETAILS.DROPDOWN_SIGNAL_FILTER.');
  protected readonly operationModes = numbered(0, 4, 'SENSORS.VIEW_DETAILS.OPERATION_MODES.');
  protected readonly temperatureSources = computed(() =>
    this.sources(SensorType.TEMP, 'SENSORS.VIEW_DETAILS.TEMPERATURE_COMPENSATION_MANUAL'),
  );
  protected readonly salinitySources = computed(() =>
    this.sources(SensorType.CONDUCTANCE_S, 'SENSORS.VIEW_DETAILS.SALINITY_MANUAL'),
  );

  /** What the device goes by, in place of the number that people have set. */
  protected readonly fromChannel = computed(() => {
    const { UseDynamicNominalValue, DynamicNominalValueChannel, dynamicNominalValue } = this.present();
    if (!UseDynamicNominalValue) return undefined;
    const { text, decimals } = this.nominal();
    const shown =
      dynamicNominalValue === null
        ? '---'
        : this.numbers.transform(toShown(dynamicNominalValue, this.nominal()), decimals);
    return { channel: DynamicNominalValueChannel + 1, value: `${shown} ${text}` };
  });
  protected readonly channels = countedChoices([...Array(CHANNELS).keys()]);
  protected readonly supportsChannelConfiguration = checkSupportDynamicControlChannelConfiguration(this.tabs.device);

  protected goToDynamicNominalValueChannelPage(): void {
    const { DynamicNominalValueChannel: index } = this.sensor();
    void this.navigation.push(DynamicNominalValueChannelDetailsPage, { index });
  }

  protected showSwitchPointsList(): void {
    void this.modals.open(SensorSwitchPointsModal, { sensor: this.sensor() });
  }

  protected async calibrate(): Promise<void> {
    if (!(await this.tabs.isSettled())) return;
    const { stored, expertMode } = this.tabs;
    await this.modals.open(CalibrationWizardModal, { sensorPagePara: stored, expertMode: expertMode() });
    this.tabs.readPage();
  }

  /** The sensors of a type by their number, which their names carry too; 0 stands for a fixed value. */
  private sources(type: SensorType, fixed: string): Choice<number>[] {
    const sensors = this.tabs.sensors().filter(({ sensorType }) => sensorType === type);
    return [{ value: 0, text: fixed }, ...sensors.map(({ name }, i) => ({ value: i + 1, text: name }))];
  }
}

/** From which a nominal value can come. */
const CHANNELS = 8;

/** Their files lie on the controller itself, which the relay doesn't reach. */
const checkSupportDynamicControlChannelConfiguration = (device: QuarvDevice): boolean =>
  supports(device, 'sensor', 'supportMedrix4DynamicControlChannelConfigurationMinFirmware') &&
  !isMyQuarvConnectionType(device.socket.getConnectionType());

const numbered = (first: number, last: number, texts: string): Choice<number>[] =>
  Array.from({ length: last - first + 1 }, (_, i) => ({ value: first + i, text: `${texts}${first + i}` }));
