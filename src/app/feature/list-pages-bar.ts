import { Component, input } from '@angular/core';
import { SegmentBar } from '@app/widgets/segment-bar';
import type { ListPages } from './list-pages';

/** The bar that turns the pages of a long list, or of its editor. A short one has none. */
@Component({
  selector: 'app-list-pages',
  imports: [SegmentBar],
  template: `
    <app-segment-bar
      [segments]="of().pages.segments()"
      [chosen]="of().pages.chosen()"
      (chosenChange)="of().turnTo($event)"
    />
  `,
  styles: ':host { display: contents; }',
})
export class ListPagesBar {
  readonly of = input.required<{ readonly pages: ListPages; turnTo(page: string): unknown }>();
}
