import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalFrame } from './modal-frame';

/** The frame of a modal that adds an entry to a list, or edits or deletes one. */
@Component({
  selector: 'app-entry-frame',
  imports: [ModalFrame, TranslatePipe],
  template: `
    <app-modal-frame
      [typing]="typing() && isNew()"
      [action]="isNew() ? 'SHARED.BUTTONS.ADD' : 'SHARED.BUTTONS.APPLY'"
      [heading]="texts() + (isNew() ? '.TITLE_ADD' : '.TITLE_EDIT') + variant() | translate"
      [ready]="ready()"
      [deletion]="question()"
      (done)="done.emit()"
      (deleted)="deleted.emit()"
    >
      <ng-content />
    </app-modal-frame>
  `,
  styles: ':host { display: contents; }',
})
export class EntryFrame {
  /** The group with its titles and the question before it deletes: `TITLE_ADD`, `TITLE_EDIT` and `CONFIRM_DELETE`. */
  readonly texts = input.required<string>();
  /** The end of these keys, where an entry can be of several kinds. */
  readonly variant = input('');
  readonly isNew = input.required<boolean>();
  /** People who add one are here to type. */
  readonly typing = input(false, { transform: booleanAttribute });
  readonly ready = input(true);
  /** There is always one of these. */
  readonly needed = input(false);
  readonly done = output();
  readonly deleted = output();

  protected readonly question = computed(() => {
    if (this.isNew() || this.needed()) return undefined;
    const [title, message] = ['TITLE', 'MESSAGE'].map(
      (part) => `${this.texts()}.CONFIRM_DELETE.${part}${this.variant()}`,
    );
    return { title: title!, message: message! };
  });
}
