import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { takeUntil, timer } from 'rxjs';
import { DeviceTasks } from '@app/feature/device-tasks';
import { WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { MarkupText } from '@app/widgets/markup-text';
import { SheetBar } from '@app/widgets/sheet-bar';
import { configFeeder } from '../feeder.provider';

/** A feeder needs so long to take its number. */
const NUMBERING = 12_000;

/** Gives the feeders their numbers, one after the other. */
@Component({
  selector: 'app-feeder-numbering-modal',
  imports: [IonButton, MarkupText, SheetBar, TranslatePipe, WritePermissionRequired],
  template: `
    <app-sheet-bar
      action="SHARED.BUTTONS.DONE"
      [heading]="'FEEDING.FEEDER.MODAL_NUMBERING.TITLE' | translate"
      (done)="modals.leave()"
    />
    <p markup="FEEDING.FEEDER.MODAL_NUMBERING.INSTRUCTIONS"></p>
    <div>
      @for (index of [0, 1, 2, 3]; track index) {
        <ion-button writePermissionRequired [disabled]="buttonsDisabled()" (click)="setNumbering(index)">
          {{ index + 1 }}
        </ion-button>
      }
    </div>
  `,
  styles: `
    p,
    div {
      margin: 0 var(--app-pad) var(--app-pad);
    }
    p {
      line-height: 1.4;
    }
    div {
      display: grid;
      grid-template-columns: repeat(4, minmax(0, 1fr));
      gap: var(--app-gap);
    }
    ion-button {
      --padding-end: 0;
      --padding-start: 0;
    }
  `,
  host: { class: 'sheet' },
})
export class FeederNumberingModalPage {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly closed = inject(DestroyRef);
  protected readonly modals = inject(Modals);
  protected readonly buttonsDisabled = signal(false);

  /** After its time the number would reach the next feeder. */
  protected setNumbering(index: number): void {
    const over = timer(NUMBERING);
    configFeeder(this.device, index).pipe(takeUntil(over), this.tasks.quietly()).subscribe();
    this.buttonsDisabled.set(true);
    over.pipe(takeUntilDestroyed(this.closed)).subscribe(() => this.buttonsDisabled.set(false));
  }
}
