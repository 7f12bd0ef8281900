import { Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { ChoiceRows, NumberRow, RowGroup, ToggleRow, WritePermissionRequired } from '@app/forms';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { PowerBarCommand, PowerBarEditor } from './power-bar-editor';

enum PowerBarWizardStep {
  START,
  OPTIONS,
  CONFIG,
  PROGRAM,
  DONE,
}

const { START, OPTIONS, CONFIG, PROGRAM, DONE } = PowerBarWizardStep;

/** Tells a controller of its digital power bars, and programs one of them. */
@Component({
  selector: 'app-program-digital-powerbar-wizard',
  imports: [
    ChoiceRows,
    IonButton,
    NumberRow,
    RowGroup,
    Slide,
    ToggleRow,
    TranslatePipe,
    WizardFrame,
    WritePermissionRequired,
  ],
  providers: [PowerBarEditor],
  templateUrl: './program-digital-powerbar-wizard.html',
})
export class ProgramDigitalPowerbarWizardPage {
  protected readonly Step = PowerBarWizardStep;
  protected readonly Command = PowerBarCommand;
  protected readonly editor = inject(PowerBarEditor);
  private readonly tasks = inject(DeviceTasks);
  private readonly ended = inject(DestroyRef);

  protected readonly option = form(this.editor.option);
  protected readonly options = [
    { value: PowerBarCommand.SETDIGPBNUMBERING, text: 'SWITCHES.PROGRAM_DPB_WIZARD.SLIDE_OPTIONS.NUMBER_POWER_BAR' },
    { value: PowerBarCommand.SETDPNUMBERING, text: 'SWITCHES.PROGRAM_DPB_WIZARD.SLIDE_OPTIONS.NUMBER_FOUR_OUTPUTS' },
    { value: PowerBarCommand.SETDIGPBINISTATE, text: 'SWITCHES.PROGRAM_DPB_WIZARD.SLIDE_OPTIONS.INITIAL_STATES' },
  ];
  /** The sockets S5 to S8 are numbered 24 above S1 to S4. */
  protected readonly secondGroup = { text: '', offset: 24 };

  protected readonly slides = new SlidesProvider<PowerBarWizardStep>([
    { ID: START },
    { ID: OPTIONS, NextStepID: CONFIG, isValid: () => this.editor.option().command !== null },
    { ID: CONFIG, NextStepID: PROGRAM, isValid: () => this.editor.config().valid() },
    { ID: PROGRAM },
    { ID: DONE },
  ]);

  protected send(): void {
    this.editor
      .send()
      .pipe(this.tasks.saving(), takeUntilDestroyed(this.ended))
      .subscribe(() => this.slides.slideTo(DONE));
  }
}
