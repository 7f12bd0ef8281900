import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { NumberRow, RowGroup, SelectRow, SettingsForm } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { hasSecondInput, LOGIC_FUNCTIONS } from '../logic-functions';
import { LogicInput } from '../logic-input';
import type { ProgLogicPara } from '../prog-logic-codes';
import { ProgLogicEditor } from '../prog-logic-editor';

/** One logic function: what its inputs follow, and how it combines them. */
@Component({
  selector: 'app-prog-logic-details',
  imports: [LogicInput, NumberRow, PageHeader, RowGroup, SelectRow, SettingsForm, TranslatePipe],
  providers: [ProgLogicEditor],
  template: `
    <ion-header [heading]="('PROG_LOGIC.PROG_LOGIC' | translate) + ' ' + (index() + 1)" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-logic-input
        [heading]="headings()[0]"
        [switchFunctions]="editor.switchFunctions()"
        [selected]="form.selectedFunction1"
        [subFunction]="form.selectedSubFunction1"
        [inverse]="form.InverseInput1"
      />
      <app-row-group heading="PROG_LOGIC.GROUPS.FUNCTION">
        <app-select-row label="PROG_LOGIC.LOGIC_FUNCTION" [field]="form.Function" [choices]="logicFunctions" />
      </app-row-group>
      @if (hasSecondInput()) {
        <app-logic-input
          [heading]="headings()[1]"
          [switchFunctions]="editor.switchFunctions()"
          [selected]="form.selectedFunction2"
          [subFunction]="form.selectedSubFunction2"
          [inverse]="form.InverseInput2"
        />
      }
      <app-row-group heading="PROG_LOGIC.GROUPS.TIME">
        <app-number-row label="PROG_LOGIC.DURATION" unit="PROG_LOGIC.DURATION_UNIT" [field]="form.Time" />
      </app-row-group>
    </app-settings-form>
  `,
})
export class ProgLogicDetailsPage extends DetailsPage<ProgLogicPara> {
  protected readonly editor = inject(ProgLogicEditor);
  protected readonly form = this.editor.form;
  protected readonly logicFunctions = LOGIC_FUNCTIONS;
  protected readonly hasSecondInput = computed(() => hasSecondInput(this.editor.copy().Function));
  /** Of both inputs. */
  protected readonly headings = computed((): readonly [string, string] => {
    if (this.editor.copy().Function === DEVICE_DEFS.PLF_SRFLIPFLOP)
      return ['PROG_LOGIC.GROUPS.SET', 'PROG_LOGIC.GROUPS.RESET'];
    return [
      this.hasSecondInput() ? 'PROG_LOGIC.GROUPS.INPUT_1' : 'PROG_LOGIC.GROUPS.INPUT',
      'PROG_LOGIC.GROUPS.INPUT_2',
    ];
  });
}
