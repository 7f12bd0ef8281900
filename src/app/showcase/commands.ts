import { Component, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { identity, merge, NEVER, of, tap } from 'rxjs';
import { CountdownRow } from '@app/feature/countdown-row';
import { Countdowns, type TimedActivity, type Told } from '@app/feature/countdowns';
import { Held } from '@app/feature/held';
import type { HeldCommand } from '@app/feature/held-command';
import { WritePermissionRequired } from '@app/forms';
import { ProgressBarComponent } from '@app/widgets/progress-bar';

const device = { untilDestroyed: () => identity };

/** Countdowns of which the device tells this. */
function countdowns(unit: TimedActivity['unit'], ...told: Told[]): Countdowns {
  return new Countdowns(device, {
    name: 'sample',
    texts: { start: {}, stop: {} },
    unit,
    start: () => of(true),
    stop: () => of(true),
    follow: () => merge(of(...told.map((one, index) => [index, one] as const)), NEVER),
  });
}

/** What acts at once, in each of its states. */
@Component({
  selector: 'app-commands-showcase',
  imports: [CountdownRow, Held, IonButton, IonToggle, ProgressBarComponent, WritePermissionRequired],
  template: `
    <div class="group-head"><h2>While it is held</h2></div>
    <div class="cards">
      <ion-button expand="block" fill="outline" writePermissionRequired [held]="dose">Dose</ion-button>
      <ion-toggle writePermissionRequired [held]="dose">Dose until this is off</ion-toggle>
      <progress-bar aria-label="Container" [value]="level()" />
    </div>

    <div class="group-head"><h2>For a time</h2></div>
    <div class="cards">
      <app-countdown-row name="Feeding" [of]="pauses" [index]="0" [minutes]="10" />
      <app-countdown-row name="Begun by a timer" [of]="pauses" [index]="1" [minutes]="15" />
      <app-countdown-row name="Water change" [of]="maintenances" [index]="0" [minutes]="30" />
      <app-countdown-row
        name="Maintenance of the quarantine tank"
        text="Power cut"
        [of]="maintenances"
        [index]="1"
        [minutes]="30"
      />
    </div>
  `,
})
export class CommandsShowcase {
  protected readonly level = signal(100);
  protected readonly pauses = countdowns('seconds', { active: false }, { active: true });
  protected readonly maintenances = countdowns('minutes', { active: true, remainingTime: 4 }, { active: true });

  protected readonly dose = (): HeldCommand => ({
    run: of(true).pipe(tap(() => this.level.update((level) => Math.max(0, level - 1)))),
    every: 100,
  });
}
