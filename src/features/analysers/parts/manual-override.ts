import { Component, effect, inject, input, signal, viewChild } from '@angular/core';
import type { ToggleCustomEvent } from '@ionic/angular';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { Held } from '@app/feature/held';
import { RowGroup, WritePermissionRequired } from '@app/forms';
import { AnalyserTabsProvider } from '../analyser-tabs.provider';
import { type Driving, drivenOutputs, type Output } from '../driven-outputs';

/** What an analyser tells of itself, which is the content, and for experts its outputs to be driven by hand. */
@Component({
  selector: 'app-manual-override',
  imports: [Held, IonItem, IonToggle, RowGroup, TranslatePipe, WritePermissionRequired],
  template: `
    <app-row-group heading="WARDEN.GENERAL.GROUPS.DIAGNOSIS">
      <ng-content />
      @if (tabs.expertMode()) {
        <div>
          <ion-item>
            <ion-toggle writePermissionRequired [disabled]="!tabs.isOn()" [held]="override" [heldWhile]="tabs.isOn()">
              {{ 'WARDEN.GENERAL.DIAGNOSIS.ENABLE' | translate }}
            </ion-toggle>
          </ion-item>
        </div>
        @for (output of outputs(); track output.bit) {
          <div>
            <ion-item>
              <ion-toggle
                [disabled]="!switch()?.runs()"
                [checked]="driven().includes(output.bit)"
                (ionChange)="drive(output, $event)"
              >
                {{ output.text | translate }}
              </ion-toggle>
            </ion-item>
          </div>
        }
      }
    </app-row-group>
  `,
})
export class ManualOverride {
  readonly driving = input.required<Driving>();
  readonly outputs = input.required<readonly Output[]>();

  protected readonly tabs = inject(AnalyserTabsProvider);
  protected readonly switch = viewChild(Held);
  protected readonly driven = signal<readonly number[]>([]);

  constructor() {
    // The next time begins with all of them at rest.
    effect(() => {
      if (!this.switch()?.runs()) this.driven.set([]);
    });
  }

  protected readonly override = () => drivenOutputs(this.tabs.device, this.driving(), this.driven);

  protected drive({ bit }: Output, { detail }: ToggleCustomEvent): void {
    this.driven.update((driven) => [...driven.filter((other) => other !== bit), ...(detail.checked ? [bit] : [])]);
  }
}
