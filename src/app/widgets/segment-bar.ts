import { Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';

export interface Segment {
  value: string;
  /** A text's key. */
  text: string;
  icon?: string;
  /** Holds unsaved changes; undefined where there is nothing to change. */
  changed?: boolean;
  /** Something in it keeps those of all tabs from being saved. */
  blocked?: boolean;
  /** Shown, but can't be chosen now. */
  disabled?: boolean;
}

/** The bar below a page's title that chooses between its lists or tabs. */
@Component({
  selector: 'app-segment-bar',
  imports: [IonIcon, IonLabel, IonSegment, IonSegmentButton, IonToolbar, TranslatePipe],
  template: `
    @if (segments().length) {
      <ion-toolbar class="tabs">
        <ion-segment [scrollable]="segments().length > 3" [value]="chosen()" (ionChange)="choose($event.detail.value)">
          @for (segment of segments(); track segment.value) {
            <ion-segment-button
              layout="icon-start"
              [attr.data-tour]="'tab-' + segment.value"
              [disabled]="!!segment.disabled"
              [value]="segment.value"
            >
              @if (segment.icon) {
                <ion-icon [name]="segment.icon" aria-hidden="true" />
              }
              <ion-label>
                {{ segment.text | translate }}
                @if (segment.changed || segment.blocked) {
                  <span [class.blocked]="segment.blocked">{{ segment.blocked ? '!' : '*' }}</span>
                }
              </ion-label>
            </ion-segment-button>
          }
        </ion-segment>
      </ion-toolbar>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    /* Takes no room, so that the bar doesn't move with the first change. */
    span {
      position: absolute;
    }
    .blocked {
      color: var(--app-alarm);
      font-weight: 600;
    }
  `,
})
export class SegmentBar {
  readonly segments = input.required<readonly Segment[]>();
  readonly chosen = model.required<string>();

  protected choose(value: unknown): void {
    if (typeof value === 'string') this.chosen.set(value);
  }
}
