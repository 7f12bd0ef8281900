import { computed, Directive, inject, type InputSignal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { Resource } from '@app/feature/bound-rows';
import type { RecordEditor, Told } from '@app/forms';
import { Modals } from '@app/navigation/modals';

/** Adds a notification, or edits or deletes one. Ends with what its place is to hold. */
@Directive()
export abstract class NotificationModal<N extends Resource, Edited extends object> {
  declare readonly result?: N;
  /** A free place for a new one. */
  abstract readonly data: InputSignal<N>;
  protected abstract readonly empty: N;
  /** The group of the texts that each kind has of its own. */
  protected abstract readonly texts: string;
  protected abstract readonly editor: RecordEditor<Edited>;
  protected abstract readonly form: FieldTree<Told<Edited>>;

  protected readonly modals = inject(Modals);

  protected readonly isNew = computed(() => this.isFree(this.data()));
  protected readonly isReady = computed(() =>
    this.isNew() ? this.form().dirty() && this.form().valid() : this.editor.savable(),
  );

  protected abstract isFree(notification: N): boolean;

  protected delete(): void {
    void this.modals.close({ ...this.empty, resourceIndex: this.data().resourceIndex });
  }
}
