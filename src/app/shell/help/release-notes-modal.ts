import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalFrame } from '@app/widgets/modal-frame';

/** What is new in this version. The notes are markup that the app brings along. */
@Component({
  selector: 'app-release-notes-modal',
  imports: [ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame action="" [heading]="'APP.MODAL_RELEASE_NOTES.TITLE' | translate">
      <div class="page notes" [innerHTML]="releaseNotes()"></div>
    </app-modal-frame>
  `,
  styles: `
    .page {
      max-width: 40rem;
      line-height: 1.5;
    }
  `,
})
export class ReleaseNotesModalPage {
  readonly releaseNotes = input.required<string>();
}
