import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalFrame } from '@app/widgets/modal-frame';

/** The crash report as a text to copy. */
@Component({
  selector: 'app-error-modal',
  imports: [ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame #frame action="" [heading]="'ERROR.POPOVER_PLATFORM_NOT_SUPPORTED.CRASH_REPORT' | translate">
      <textarea #text readonly [attr.aria-label]="frame.heading()" (focus)="text.select()">{{
        crashReport()
      }}</textarea>
    </app-modal-frame>
  `,
  styles: `
    textarea {
      display: block;
      width: 100%;
      height: 100%;
      padding: var(--app-pad);
      border: 0;
      background: none;
      color: inherit;
      font:
        var(--app-text-s) / 1.4 ui-monospace,
        monospace;
      resize: none;
      user-select: text;
    }
  `,
})
export class CrashReportModalPage {
  readonly crashReport = input.required<string>();
}
