import { booleanAttribute, Component, computed, input, model } from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import { Capacitor } from '@capacitor/core';

/** Chooses files of the phone or computer; a form control whose value they are. */
@Component({
  selector: 'file-chooser',
  template: `
    <label>
      {{ text() }}
      <input
        type="file"
        [accept]="types()"
        [disabled]="disabled()"
        [multiple]="multiple()"
        [name]="name()"
        (change)="choose($event.target)"
      />
    </label>
    <output>{{ chosen() }}</output>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--app-pad);
      min-width: 0;
    }
    label {
      position: relative;
      flex: none;
      overflow: hidden;
      padding: 0 var(--app-pad);
      border: 1px solid currentcolor;
      border-radius: 12px;
      color: var(--app-accent);
      font-weight: 600;
      line-height: calc(var(--app-touch) - 2px);
    }
    label:focus-within {
      outline: 2px solid var(--app-accent);
      outline-offset: 2px;
    }
    label:has(:disabled) {
      opacity: 0.5;
    }
    input {
      position: absolute;
      inset: 0;
      opacity: 0;
    }
    output {
      overflow: hidden;
      text-overflow: ellipsis;
    }
  `,
})
export class FileChooserComponent implements FormValueControl<readonly File[]> {
  readonly value = model<readonly File[]>([]);
  readonly name = input('');
  readonly accept = input('');
  /** The button's text. */
  readonly text = input.required<string>();
  readonly multiple = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /** What several files are called: "3 files". */
  readonly multipleText = input('');

  /** Phones know no type for the makers' own files, and would let none of them be chosen. */
  protected readonly types = computed(() => (Capacitor.isNativePlatform() ? '' : this.accept()));
  protected readonly chosen = computed(() => {
    const names = this.value().map(({ name }) => name);
    if (names.length < 2) return names[0] ?? '';
    return this.multipleText() ? `${names.length} ${this.multipleText()}` : names.map((name) => `"${name}"`).join(', ');
  });

  protected choose(input: EventTarget | null): void {
    const files = [...((input as HTMLInputElement).files ?? [])];
    // A cancelled choice changes nothing.
    if (files.length) this.value.set(files);
  }
}
