import { Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** A section that opens and closes under its header. */
@Component({
  selector: 'accordion-list',
  imports: [IonIcon],
  template: `
    <button type="button" [attr.aria-expanded]="expanded()" (click)="expanded.set(!expanded())">
      <ion-icon class="arrow" name="chevron-forward" aria-hidden="true" />
      <span>
        <b>{{ title() }}</b>
        @if (subtitle()) {
          <small>{{ subtitle() }}</small>
        }
      </span>
      @if (icon()) {
        <ion-icon class="sign" [name]="icon()" aria-hidden="true" />
      }
    </button>
    @if (expanded()) {
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      border-radius: var(--app-radius);
      background: var(--app-surface);
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--app-pad);
      width: 100%;
      min-height: 3.25rem;
      padding: 8px var(--app-pad);
      background: none;
      color: inherit;
      font-size: var(--app-text-l);
      text-align: start;
    }
    span {
      flex: 1;
      min-width: 0;
    }
    b {
      font-weight: 600;
    }
    small {
      display: block;
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
    .arrow {
      color: var(--app-soft);
      transition: transform var(--app-calm);
    }
    [aria-expanded='true'] .arrow {
      transform: rotate(90deg);
    }
    .sign {
      color: var(--app-accent);
      font-size: 1.5rem;
    }
  `,
  // The input of this name is no tooltip.
  host: { '[attr.title]': 'null' },
})
export class AccordionListComponent {
  readonly title = input.required<string>();
  readonly subtitle = input('');
  readonly icon = input('');
  readonly expanded = model(false);
}
