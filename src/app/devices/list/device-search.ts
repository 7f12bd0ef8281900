import { afterRenderEffect, Component, ElementRef, inject, input, linkedSignal, output, signal } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { TranslatePipe } from '@ngx-translate/core';
import { PartNames } from '@app/widgets/part-names';
import type { ManagedDevice } from '@core/model/managed-device';

const MOST_HITS = 50;

/** Finds a device in a long list by its name or one of its numbers. */
@Component({
  selector: 'app-device-search',
  imports: [PartNames, IonSearchbar, TranslatePipe],
  template: `
    <ion-searchbar
      [debounce]="200"
      [placeholder]="'DEVICES.FILTER_PLACEHOLDER' | translate"
      [value]="filterText()"
      (ionInput)="filterText.set($event.detail.value ?? '')"
      (keydown)="pressed($event, selected())"
    />
    @if (hits().length) {
      <div id="search-results" class="group" role="listbox" [attr.aria-label]="'DEVICES.TITLE' | translate">
        @for (hit of hits(); track hit.ID) {
          <div
            role="option"
            tabindex="0"
            [id]="'search-result-' + hit.ID"
            [attr.aria-selected]="$index === selected()"
            (click)="activate($index)"
            (keydown)="pressed($event, $index)"
          >
            {{ hit.DisplayName }}
            @if (hit.MyQuarvID) {
              <span class="unit">{{ hit.MyQuarvID }}</span>
            }
          </div>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .group {
      margin-top: var(--app-gap);
    }
    [role='option'] {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-pad);
      min-height: var(--app-touch);
      padding: 0 var(--app-pad);
      overflow-wrap: anywhere;
    }
    [aria-selected='true'] {
      background: var(--app-info-fill);
    }
  `,
})
export class DeviceSearch {
  readonly devices = input.required<readonly ManagedDevice[]>();
  /** The id of the device that the user has picked. */
  readonly found = output<number>();

  protected readonly filterText = signal('');
  protected readonly hits = linkedSignal<readonly ManagedDevice[]>(() => {
    const query = this.filterText().trim().toLowerCase();
    const matches = ({ DisplayName, MyQuarvID, MyQuarvSharedDeviceOwner, SerialNumber }: ManagedDevice) =>
      [DisplayName, MyQuarvID, MyQuarvSharedDeviceOwner, SerialNumber].some((value) =>
        String(value ?? '')
          .toLowerCase()
          .includes(query),
      );
    return query ? this.devices().filter(matches).slice(0, MOST_HITS) : [];
  });
  protected readonly selected = linkedSignal({ source: this.hits, computation: () => 0 });

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // The field keeps the focus, and a screen reader hears from it which hit is marked. The toolkit passes none of this on.
    afterRenderEffect(() => {
      const hit = this.hits()[this.selected()];
      const tells = {
        role: 'combobox',
        'aria-controls': 'search-results',
        'aria-expanded': `${!!hit}`,
        'aria-activedescendant': hit ? `search-result-${hit.ID}` : '',
      };
      const field = host.querySelector('input');
      for (const [name, value] of Object.entries(tells)) field?.setAttribute(name, value);
    });
  }

  protected pressed(event: KeyboardEvent, index: number): void {
    const keys: Record<string, (() => void) | undefined> = {
      ArrowDown: () => this.select(this.selected() + 1),
      ArrowUp: () => this.select(this.selected() - 1),
      Enter: () => this.activate(index),
      Escape: () => this.hits.set([]),
    };
    const act = keys[event.key];
    if (!act || !this.hits().length) return;
    event.preventDefault();
    act();
  }

  protected activate(index: number): void {
    const id = this.hits()[index]?.ID;
    if (id === undefined) return;
    this.filterText.set('');
    this.found.emit(id);
  }

  private select(index: number): void {
    this.selected.set(Math.max(0, Math.min(index, this.hits().length - 1)));
  }
}
