import { Component, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { type Choice, RowGroup, SelectRow, SettingsForm } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { DigitalInputEditor } from '../digital-input-editor';
import { inputFunctions } from '../digital-input-functions';

/** The digital inputs of a controller: what each one starts, and whether it is active. */
@Component({
  selector: 'app-digital-input',
  imports: [PageHeader, RowGroup, SelectRow, SettingsForm, TranslatePipe],
  providers: [DigitalInputEditor],
  template: `
    <ion-header [heading]="'DIGITALINPUT.TITLE' | translate" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group>
        @for (input of editor.rows(); track input) {
          @let state = input.copy();
          <div class="input">
            <app-select-row
              [label]="('DIGITALINPUT.INDEX' | translate) + ' ' + (state.resourceIndex + 1)"
              [field]="input.form.PropsByte"
              [choices]="functions"
            />
            <span class="pill" [class.runs]="state.State">{{ stateText(state.State) | translate }}</span>
          </div>
        }
      </app-row-group>
    </app-settings-form>
  `,
  styles: `
    .input {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      padding-inline-end: var(--app-pad);
    }
    app-select-row {
      flex: 1 1 11rem;
      min-width: 0;
    }
    .pill {
      min-width: 4.5rem;
      margin-block: 4px;
      margin-inline-start: auto;
      text-align: center;
    }
  `,
})
export class DigitalInputPage {
  protected readonly editor = inject(DigitalInputEditor);
  private readonly texts = inject(TranslateService);

  protected readonly functions = inputFunctions(inject(DEVICE)).map(
    ({ value, text, number }): Choice<number | null> => {
      const name: string = this.texts.instant(text);
      return { value, text: number ? `${name} ${number}` : name };
    },
  );

  constructor() {
    this.editor.readPage();
  }

  protected stateText(isActive: boolean | null): string {
    if (isActive === null) return '---';
    return isActive ? 'DIGITALINPUT.ACTIVE' : 'DIGITALINPUT.INACTIVE';
  }
}
