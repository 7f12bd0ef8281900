/*
 * Shows the rows of a camera in one form and closes with the edited camera or with 'deleted'. The
 * form works on the editor's record, not on the input, and saving hands on a copy of it.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { RecordEditor } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { EntryFrame } from '@app/widgets/entry-frame';
import type { Webcam } from '@core/model/webcam';
import { editedWebcam, webcamOf, webcamRules } from '../edited-webcam';
import { WebcamRows } from './webcam-rows';

/** Edits or deletes a camera, or adds one. */
@Component({
  selector: 'app-add-edit-webcam-modal',
  imports: [EntryFrame, WebcamRows],
  template: `
    <app-entry-frame
      typing
      texts="WEBCAM.MODAL_ADD_EDIT"
      [isNew]="!data()"
      [ready]="ready()"
      (deleted)="modals.close('deleted')"
      (done)="save()"
    >
      <div class="page"><app-webcam-rows [form]="form" /></div>
    </app-entry-frame>
  `,
})
export class AddEditWebcamModalPage implements OnInit {
  declare readonly result?: Webcam | 'deleted';
  /** None for a new one. */
  readonly data = input<Webcam>();

  protected readonly modals = inject(Modals);
  private readonly editor = new RecordEditor(editedWebcam());
  protected readonly form = this.editor.formFor(webcamRules);
  /**
   * An untouched form cannot be saved, even if all of it is valid.
   */
  protected readonly ready = computed(() => this.form().dirty() && this.form().valid());

  ngOnInit(): void {
    // Inputs are not yet set while the fields are initialised, so the editor starts with an empty
    // camera and gets the real one here. Without data it is a new one.
    this.editor.load(editedWebcam(this.data()));
  }

  protected save(): void {
    void this.modals.close(webcamOf(this.editor.copy()));
  }
}
