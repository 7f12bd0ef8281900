/*
 * Lists the commands of the edited camera, each with an address, a test and a button to remove it,
 * and offers the types not yet used. The list lives in the form that the parent hands in, so
 * adding and removing replace the array there instead of keeping one here. Only the choice of the
 * next type is held locally.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { form, type FieldTree } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { AddRow, RowGroup, SelectRow, TextRow, WritePermissionRequired } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import type { WebcamAction } from '@core/model/webcam';
import { CameraCommands } from '../camera/camera-commands';
import type { EditedWebcam } from '../edited-webcam';
import { ACTIONS } from '../webcam-model';

/**
 * Stands for no choice. While it is chosen, the row for adding is disabled.
 */
const NONE = -1;
const TEXTS = 'WEBCAM.ACTION_TEST.CONFIRM_TEST';

/** The commands of a camera. Each can be tried before it is saved. */
@Component({
  selector: 'app-webcam-actions',
  imports: [AddRow, IonButton, IonIcon, RowGroup, SelectRow, TextRow, TranslatePipe, WritePermissionRequired],
  template: `
    <app-row-group heading="WEBCAM.ACTION_COMMAND">
      @for (action of actions(); track $index; let i = $index) {
        <div class="action">
          <app-text-row class="long" type="url" [label]="action.title" [field]="form().Actions[i]!.command" />
          <div>
            <ion-button
              fill="clear"
              writePermissionRequired
              [disabled]="!action.command"
              [attr.aria-label]="('WEBCAM.ACTION_TEST.TITLE' | translate) + ': ' + (action.title | translate)"
              (click)="webcamActionTest(action)"
              >{{ 'WEBCAM.ACTION_TEST.TITLE' | translate }}</ion-button
            >
            <ion-button
              fill="clear"
              color="danger"
              writePermissionRequired
              [attr.aria-label]="('SHARED.BUTTONS.REMOVE' | translate) + ': ' + (action.title | translate)"
              (click)="webcamActionRemove(action)"
            >
              <ion-icon slot="icon-only" name="trash" aria-hidden="true" />
            </ion-button>
          </div>
        </div>
      }
      <app-select-row label="WEBCAM.ACTION_NAME" [choices]="choices()" [field]="chosen" />
      <app-add-row [disabled]="chosen().value() === none" (add)="webcamActionAdd()" />
    </app-row-group>
  `,
  styles: `
    .action > div {
      display: flex;
      justify-content: end;
      margin-top: -4px;
      padding-inline-end: 8px;
    }
    ion-button {
      margin: 0;
    }
  `,
})
export class WebcamActions {
  readonly form = input.required<FieldTree<EditedWebcam>>();

  private readonly commands = inject(CameraCommands);
  private readonly alerts = inject(Alerts);

  protected readonly none = NONE;
  protected readonly actions = computed(() => this.form().Actions().value());
  /** To choose one is no edit of the camera yet. */
  protected readonly chosen = form(signal(NONE));
  /**
   * A type can be added once: it leaves the choices as soon as a command has it, and comes back
   * when that is removed. With two types in use, the list has the prompt and all of ACTIONS but
   * those two.
   */
  protected readonly choices = computed(() => {
    const isFree = (type: number) => !this.actions().some((action) => action.type === type);
    const free = ACTIONS.filter(([type]) => isFree(type)).map(([value, text]) => ({ value: value as number, text }));
    return [{ value: NONE, text: 'WEBCAM.ACTION_SELECT_TYPE' }, ...free];
  });

  protected webcamActionAdd(): void {
    // The type is found for certain, as the row is disabled at NONE and the other choices come
    // from ACTIONS.
    const [type, title] = ACTIONS.find(([type]) => type === this.chosen().value())!;
    // The empty command makes the form invalid by the rules of webcamRules, so the camera cannot
    // be saved until an address is typed.
    this.edit([...this.actions(), { type, title, command: '' }]);
    // The type just added is no longer among the choices, so the selection must not stay on it.
    this.chosen().value.set(NONE);
  }

  protected webcamActionRemove(action: WebcamAction): void {
    // Compares the objects themselves, so it needs the very one from the current list, as the
    // template passes it.
    this.edit(this.actions().filter((one) => one !== action));
  }

  protected async webcamActionTest({ command }: WebcamAction): Promise<void> {
    if (!(await this.alerts.ask(`${TEXTS}.MESSAGE`))) return;
    // Takes the camera as it stands in the form, so a changed address, name or password is used
    // without saving first. The message that it was sent follows only if run reports so.
    const isSent = await this.commands.run(this.form()().value(), command);
    if (isSent) await this.alerts.tell(`${TEXTS}.MESSAGE_SENT`);
  }

  private edit(actions: WebcamAction[]): void {
    // Written as if the user had typed it, which marks the form as dirty. With value.set it would
    // stay untouched, and after adding or removing alone the edit modal would not offer to save.
    this.form().Actions().controlValue.set(actions);
  }
}
