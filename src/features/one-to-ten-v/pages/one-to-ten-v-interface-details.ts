import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { SpFunctionSelectComponent } from '@app/feature/sp-function-select';
import { SpSubFunctionSelectComponent } from '@app/feature/sp-sub-function-select';
import { NumberRow, RowGroup, SettingsForm, ValueRow } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import type { OneToTenVInterfacePara } from '../one-to-ten-v-codes';
import { OneToTenVInterfaceEditor } from '../one-to-ten-v-editor';

/** One 1-10V interface: what drives it, and between which voltages. */
@Component({
  selector: 'app-1to10v-interface-details',
  imports: [
    NumberRow,
    PageHeader,
    RowGroup,
    SettingsForm,
    SpFunctionSelectComponent,
    SpSubFunctionSelectComponent,
    TranslatePipe,
    ValueRow,
  ],
  providers: [OneToTenVInterfaceEditor],
  template: `
    <ion-header [heading]="('1TO10V_INTERFACES.1TO10V_INTERFACE' | translate) + ' ' + (index() + 1)" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group>
        <app-value-row
          label="1TO10V_INTERFACES.VIEW_DETAILS.CURRENT_VOLTAGE"
          [value]="editor.copy().actVoltage"
          [unit]="{ text: '1TO10V_INTERFACES.VIEW_DETAILS.U_UNIT', decimals: 1 }"
        />
      </app-row-group>

      <app-row-group heading="1TO10V_INTERFACES.VIEW_DETAILS.GROUPS.FUNCTION">
        <app-sp-function-select
          label="1TO10V_INTERFACES.VIEW_DETAILS.FUNCTION"
          [field]="form.selectedFunction"
          [subFunction]="form.selectedSubFunction"
          [switchFunctions]="editor.functions()"
        />
        <app-sp-sub-function-select
          label="1TO10V_INTERFACES.VIEW_DETAILS.FUNCTION_PARAMS"
          [field]="form.selectedSubFunction"
          [selectedSwitchFunction]="editor.copy().selectedFunction"
          [switchFunctions]="editor.functions()"
        />
      </app-row-group>

      <app-row-group heading="1TO10V_INTERFACES.VIEW_DETAILS.GROUPS.OUTPUT_SIGNAL">
        <app-number-row
          label="1TO10V_INTERFACES.VIEW_DETAILS.UMIN"
          unit="1TO10V_INTERFACES.VIEW_DETAILS.U_UNIT"
          [field]="form.UMin"
        />
        <app-number-row
          label="1TO10V_INTERFACES.VIEW_DETAILS.UMAX"
          unit="1TO10V_INTERFACES.VIEW_DETAILS.U_UNIT"
          [field]="form.UMax"
        />
      </app-row-group>
    </app-settings-form>
  `,
})
export class OneToTenVInterfaceDetailsPage extends DetailsPage<OneToTenVInterfacePara> {
  protected readonly editor = inject(OneToTenVInterfaceEditor);
  protected readonly form = this.editor.form;
}
