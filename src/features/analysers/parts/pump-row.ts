import { Component, computed, inject, input } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { SelectRow } from '@app/forms';
import { Navigation } from '@app/navigation/navigation';
import { DosingTabsPage } from '@features/dosing/pages';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';

/** One of the dosing pumps that an analyser uses, and the way to its page. */
@Component({
  selector: 'app-pump-row',
  imports: [IonButton, IonIcon, SelectRow, TranslatePipe],
  template: `
    <app-select-row [label]="label()" [field]="field()" [choices]="tabs.dosingPumps()" />
    <ion-button
      fill="clear"
      [attr.aria-label]="('WARDEN.GENERAL.PUMPS.OPEN' | translate) + ': ' + (label() | translate)"
      [disabled]="!canOpen()"
      (click)="goToDosingTabs()"
    >
      <ion-icon slot="icon-only" name="chevron-forward" aria-hidden="true" />
    </ion-button>
  `,
  styleUrl: './row-with-button.css',
})
export class PumpRow {
  readonly label = input.required<string>();
  readonly field = input.required<Field<number | null>>();
  protected readonly tabs = inject(AnalyserTabsProvider);
  private readonly navigation = inject(Navigation);

  /** A new analyser names pumps that don't exist. */
  protected readonly canOpen = computed(() => {
    const state = this.field()();
    return !state.disabled() && this.tabs.dosingPumps().some(({ value }) => value === state.value());
  });

  /** Unsaved edits are still there when the user comes back. */
  protected goToDosingTabs(): void {
    void this.navigation.push(DosingTabsPage, { index: this.field()().value() ?? 0 });
  }
}
