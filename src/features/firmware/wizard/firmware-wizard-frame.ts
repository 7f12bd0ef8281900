import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { ChoiceRows, NO_DEVICE_NEEDED, RowGroup, TextRow, ToggleRow, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { FileChooserComponent } from '@app/widgets/file-chooser';
import { MarkupText } from '@app/widgets/markup-text';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { isWriting } from '@core/model/wifi-module-status';
import type { DeviceFirmwareWizard } from './device-firmware-wizard';
import type { FirmwareWizard } from './firmware-wizard';
import { FirmwareWizardStep, getStatusModuleUpdateFirmwareHostAsString } from './update-step';

const { NETWORK_MODULE_REQUIREMENTS, AUTHPARAMS, UPDATE_WARNINGS, UPDATE_ERROR } = FirmwareWizardStep;

/** Shows either firmware wizard. */
@Component({
  selector: 'app-firmware-wizard-frame',
  imports: [
    ChoiceRows,
    FileChooserComponent,
    IonButton,
    IonIcon,
    IonSpinner,
    MarkupText,
    NgTemplateOutlet,
    ProgressBarComponent,
    RowGroup,
    Slide,
    TextRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
    WizardFrame,
  ],
  providers: [NO_DEVICE_NEEDED],
  templateUrl: './firmware-wizard-frame.html',
  styleUrl: './firmware-wizard-frame.css',
})
export class FirmwareWizardFrame {
  readonly wizard = input.required<FirmwareWizard>();
  /** The same, where it updates a device: it has steps of its own. */
  readonly device = input<DeviceFirmwareWizard>();

  protected readonly modals = inject(Modals);
  protected readonly Step = FirmwareWizardStep;
  /** The group of the current step's texts. */
  protected readonly texts = computed(
    () => `${this.wizard().texts}.WIZARD_STEPS.${FirmwareWizardStep[this.wizard().slides.currentStep().ID]}`,
  );
  protected readonly status = computed(() => getStatusModuleUpdateFirmwareHostAsString(this.wizard().code()));
  protected readonly isWriting = computed(() => isWriting(this.wizard().code()));
  /** Where people can't go on, or needn't, the way out stands beside the way on. */
  protected readonly isLeftHere = computed(() =>
    [NETWORK_MODULE_REQUIREMENTS, AUTHPARAMS, UPDATE_WARNINGS, UPDATE_ERROR].includes(
      this.wizard().slides.currentStep().ID,
    ),
  );
}
