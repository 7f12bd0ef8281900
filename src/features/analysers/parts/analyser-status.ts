import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Status } from '../analyser-model';

/** What an analyser does or what troubles it, in a few words. */
@Component({
  selector: 'app-analyser-status',
  imports: [TranslatePipe],
  template: `{{ status() ? ('WARDEN.GENERAL.STATES.' + status()!.word | translate) : '---' }} {{ more() }}`,
  styles: `
    :host(.trouble) {
      color: var(--app-alarm);
      font-weight: 600;
    }
  `,
  host: { '[class.trouble]': 'status()?.isTrouble' },
})
export class AnalyserStatus {
  readonly status = input.required<Status | undefined>();
  /** A text that follows. */
  readonly more = input('');
}
