/*
 * Leads through the settings of a new camera, one slide at a time, and closes with the finished
 * camera. All slides share one form, so what was entered stays when going back and rules may look
 * across steps. The slides decide when to go on and where to; STEPS gives their texts and rows.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RecordEditor } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { MarkupText } from '@app/widgets/markup-text';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import type { Webcam } from '@core/model/webcam';
import { from, ignoreElements, of } from 'rxjs';
import { editedWebcam, webcamOf, webcamRules } from '../edited-webcam';
import { WebcamRows } from './webcam-rows';

/** In the order of the way. */
const STEPS = [
  { part: 'name', texts: 'SLIDE_START' },
  { part: 'address', texts: 'SLIDE_TYPE_URL' },
  { part: 'login', texts: 'SLIDE_AUTH' },
  { part: 'cycle', texts: 'SLIDE_UPDATE_CYCLE' },
  { part: 'control', texts: 'SLIDE_CONTROL' },
] as const;
/**
 * Ties the IDs of the slides to the parts in STEPS, so a misspelt step does not compile.
 */
type Step = (typeof STEPS)[number]['part'];

/** Asks step by step for what a new camera needs, and ends with the camera. */
@Component({
  selector: 'app-add-webcam-wizard',
  imports: [MarkupText, Slide, TranslatePipe, WebcamRows, WizardFrame],
  template: `
    <app-wizard-frame [heading]="'WEBCAM.MODAL_ADD_EDIT.TITLE_ADD' | translate" [slides]="slides">
      @for (step of steps; track step.part) {
        <ng-template [slide]="step.part">
          <h2>{{ 'WEBCAM.WIZARD.' + step.texts + '.TITLE' | translate }}</h2>
          <p class="notes" [markup]="'WEBCAM.WIZARD.' + step.texts + '.MESSAGE'"></p>
          <app-webcam-rows [form]="form" [part]="step.part" />
        </ng-template>
      }
    </app-wizard-frame>
  `,
})
export class AddWebcamWizardPage {
  declare readonly result?: Webcam;

  protected readonly steps = STEPS;
  private readonly modals = inject(Modals);
  private readonly editor = new RecordEditor(editedWebcam());
  protected readonly form = this.editor.formFor(webcamRules);

  /**
   * Each slide checks just its own field. After the login the way forks: the cycle is hidden
   * unless the type is Image, so an MJPEG camera goes from 'login' straight to 'control'.
   */
  protected readonly slides: SlidesProvider<Step> = new SlidesProvider<Step>([
    { ID: 'name', NextStepID: 'address', isValid: () => this.form.Name().valid() },
    { ID: 'address', NextStepID: 'login', isValid: () => this.form.URL().valid() },
    { ID: 'login', onNext: () => of(this.form.RefreshCycle().hidden() ? 'control' : 'cycle') },
    { ID: 'cycle', NextStepID: 'control', isValid: () => this.form.RefreshCycle().valid() },
    {
      ID: 'control',
      nextText: () => 'SHARED.BUTTONS.ADD',
      // The last slide asks for the whole form, as an added command that is still empty must also
      // hold it back.
      isValid: () => this.form().valid(),
      // Closing ends the wizard, so no ID of a next step may come out of this: ignoreElements lets
      // only the completion or an error through.
      onNext: () => from(this.modals.close(webcamOf(this.editor.copy()))).pipe(ignoreElements()),
    },
  ]);

  constructor() {
    stayOpen();
  }
}
