import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { LevelCommands } from './level-commands';
import { LevelMarks } from './level-marks';
import { type LevelControlPara, modeText, waterChangeText } from './level-model';

/** One level control with its state, in the list and on the board. */
@Component({
  selector: 'app-level-control-row',
  imports: [IonIcon, LevelCommands, LevelMarks, TranslatePipe],
  template: `
    @let name = ('LEVEL_CONTROLS.LEVEL_CONTROL' | translate) + ' ' + (control().resourceIndex + 1);
    <button type="button" (click)="details.emit()">
      <span class="name">
        <strong class="numbered">{{ name }}</strong>
        <span [class.given]="control().description">{{
          control().description || (modeText(control().OpMode) | translate)
        }}</span>
        @if (levels()) {
          <span>{{ 'LEVEL_CONTROLS.LEVEL' | translate }}: <app-level-marks [control]="control()" /></span>
        }
      </span>
      <span class="state">
        <span class="spoken">{{ 'LEVEL_CONTROLS.STATE' | translate }}:</span>
        @if (control().IsAlarm) {
          <span class="alarm">
            <ion-icon name="alert-circle" aria-hidden="true" />
            {{ 'LEVEL_CONTROLS.ALARM' | translate }}
          </span>
        } @else {
          {{ waterChangeText(control()) | translate }}
        }
        @if (chevron()) {
          <ion-icon name="chevron-forward" aria-hidden="true" />
        }
      </span>
    </button>
    <app-level-commands role="group" [attr.aria-label]="name" [control]="control()" />
  `,
  styleUrl: './level-control-row.css',
})
export class LevelControlRow {
  readonly control = input.required<LevelControlPara>();
  /** There is room for the level inputs too. */
  readonly levels = input(true);
  readonly chevron = input(false, { transform: booleanAttribute });
  readonly details = output();
  protected readonly modeText = modeText;
  protected readonly waterChangeText = waterChangeText;
}
