/*
 * Shows the flow sensors of the current device as rows of a settings form. Records and forms come
 * from a FlowSensorEditor that the component itself provides, so it lives and goes with the page.
 * The constructor starts the reading; the two modals work out values whose results are put into
 * the form's controls, and nothing here writes to the device directly.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  type Choice,
  countedChoices,
  NumberRow,
  PickRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  ValueRow,
  WriteAccess,
} from '@app/forms';
import { decimalText, toShown } from '@app/forms/unit';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { knowsUnits, NO_INPUT } from '../flow-sensor-codes';
import { FlowSensorEditor, type FlowSensorRow } from '../flow-sensor-editor';
import { FlowSensorAlarmModal, FlowSensorCalcCalibrationModal } from '../pages';

/** The flow sensors of a controller: how much water moves, and when that is too little. */
@Component({
  selector: 'app-flow-sensors',
  imports: [
    IonButton,
    NumberRow,
    PageHeader,
    PickRow,
    RowGroup,
    SelectRow,
    SettingsForm,
    TextRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [FlowSensorEditor],
  templateUrl: './flow-sensors.html',
})
export class FlowSensorsPage {
  protected readonly editor = inject(FlowSensorEditor);
  protected readonly access = inject(WriteAccess);
  protected readonly knowsUnits = knowsUnits(inject(DEVICE));
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);

  protected readonly calibrationUnit = { text: 'FLOWSENSORS.CALIBRATION_UNIT', decimals: 2 };
  protected readonly units: readonly Choice<boolean>[] = [
    { value: false, text: 'FLOWSENSORS.UNIT_LPH' },
    { value: true, text: 'FLOWSENSORS.UNIT_GPH' },
  ];

  constructor() {
    this.editor.readPage('known');
  }

  /**
   * Null and 0 both read as "off"; any other threshold is converted to the sensor's unit first and
   * then written with that unit's decimals.
   */
  protected threshold(sensor: FlowSensorRow): string {
    const { alarmThreshold } = sensor.copy();
    if (!alarmThreshold) return this.translate.instant('SHARED.SWITCH_STATE.OFF');
    return decimalText(toShown(alarmThreshold, sensor.unit()), sensor.unit());
  }

  /** The level inputs to which the sensor can be wired. */
  protected inputsOf(sensor: FlowSensorRow): Choice<number>[] {
    // The inputs come from a mask in the sensor's own record. The entry for no input stands first,
    // so there is a choice even where the mask yields none.
    const inputs = countedChoices(sensor.copy().sourceLevelInputMaskForFlowSensors);
    return [{ value: NO_INPUT, text: 'SHARED.NONE' }, ...inputs];
  }

  protected async calculateCalibration({ form, copy }: FlowSensorRow): Promise<void> {
    const amount = await this.modals.open(FlowSensorCalcCalibrationModal);
    // Closing the modal without an amount, an amount of 0 and the present amount all leave the
    // control untouched.
    if (amount && amount !== copy().amountPerPulse) form.amountPerPulse().controlValue.set(amount);
  }

  protected async alarmSetting({ form, copy }: FlowSensorRow): Promise<void> {
    const alarm = await this.modals.open(FlowSensorAlarmModal, { flowSensor: copy() });
    // Without a result all three settings stay as they are; with one they are set together.
    if (!alarm) return;
    form.alarmThreshold().controlValue.set(alarm.alarmThreshold);
    form.offAtMaintenance().controlValue.set(alarm.offAtMaintenance);
    form.offAtFeedpause().controlValue.set(alarm.offAtFeedpause);
  }
}
