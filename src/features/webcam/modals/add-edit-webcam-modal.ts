import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RecordEditor } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { ModalFrame } from '@app/widgets/modal-frame';
import type { Webcam } from '@core/model/webcam';
import { editedWebcam, webcamOf, webcamRules } from '../edited-webcam';
import { WebcamRows } from './webcam-rows';

const TEXTS = 'WEBCAM.MODAL_ADD_EDIT';

/** Edits or deletes a camera, or adds one. */
@Component({
  selector: 'app-add-edit-webcam-modal',
  imports: [ModalFrame, TranslatePipe, WebcamRows],
  template: `
    <app-modal-frame
      [typing]="!data()"
      [heading]="(data() ? 'WEBCAM.MODAL_ADD_EDIT.TITLE_EDIT' : 'WEBCAM.MODAL_ADD_EDIT.TITLE_ADD') | translate"
      [action]="data() ? 'SHARED.BUTTONS.APPLY' : 'SHARED.BUTTONS.ADD'"
      [ready]="ready()"
      [deletion]="data() && question"
      (deleted)="modals.close('deleted')"
      (done)="save()"
    >
      <div class="page"><app-webcam-rows [form]="form" /></div>
    </app-modal-frame>
  `,
})
export class AddEditWebcamModalPage implements OnInit {
  declare readonly result?: Webcam | 'deleted';
  /** None for a new one. */
  readonly data = input<Webcam>();

  protected readonly question = {
    title: `${TEXTS}.CONFIRM_DELETE.TITLE`,
    message: `${TEXTS}.CONFIRM_DELETE.MESSAGE`,
  };
  protected readonly modals = inject(Modals);
  private readonly editor = new RecordEditor(editedWebcam());
  protected readonly form = this.editor.formFor(webcamRules);
  protected readonly ready = computed(() => this.form().dirty() && this.form().valid());

  ngOnInit(): void {
    this.editor.load(editedWebcam(this.data()));
  }

  protected save(): void {
    void this.modals.close(webcamOf(this.editor.copy()));
  }
}
