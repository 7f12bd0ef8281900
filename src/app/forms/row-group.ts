import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Rows that belong together, under their heading (a text's key). A button beside the heading is marked `slot="end"`. */
@Component({
  selector: 'app-row-group',
  imports: [TranslatePipe],
  template: `
    @if (heading(); as text) {
      <div class="group-head">
        <h2>{{ text | translate }}</h2>
        <ng-content select="[slot=end]" />
      </div>
    }
    <!-- Else three switches of a page are all called "Active". -->
    <div class="group" [attr.role]="heading() ? 'group' : null" [attr.aria-label]="(heading() | translate) || null">
      <ng-content />
    </div>
  `,
  styles: ':host { display: block; }',
})
export class RowGroup {
  readonly heading = input('');
}
