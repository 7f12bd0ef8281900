import { Component, computed, inject } from '@angular/core';
import { form } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { ChoiceRows, RowGroup, SelectRow } from '@app/forms';
import { stayOpen } from '@app/navigation/open-modal';
import { MarkupText } from '@app/widgets/markup-text';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { DeviceProgramming, NONE, ProgrammingStep } from './device-programming';

const TEXTS = '1TO10V_INTERFACES.PROGRAM_DEVICE_WIZARD';

/** Programs a lamp, a driver or a PTC device that is plugged into a 1-10V interface. */
@Component({
  selector: 'app-program-one-to-ten-v-interface-device-wizard',
  imports: [ChoiceRows, IonIcon, MarkupText, RowGroup, SelectRow, Slide, TranslatePipe, WizardFrame],
  providers: [DeviceProgramming],
  templateUrl: './program-device-wizard.html',
})
export class ProgramOneToTenVInterfaceDeviceWizardPage {
  protected readonly Step = ProgrammingStep;
  protected readonly programming = inject(DeviceProgramming);
  protected readonly device = form(this.programming.chosenDevice);
  protected readonly function = form(this.programming.chosenFunction);

  protected readonly devices = this.programming.devices.map(({ name }) => ({
    value: name,
    text: `${TEXTS}.SLIDE_START.DEVICES.${name}`,
  }));
  protected readonly functions = computed(() =>
    [NONE, ...this.programming.functions().map(({ name }) => name)].map((name) => ({
      value: name,
      text: `${TEXTS}.SLIDE_PROGRAM.FUNCTIONS.${name}`,
    })),
  );

  constructor() {
    stayOpen();
  }
}
