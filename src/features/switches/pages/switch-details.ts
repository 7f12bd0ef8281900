import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SpFunctionSelectComponent } from '@app/feature/sp-function-select';
import { SpSubFunctionSelectComponent } from '@app/feature/sp-sub-function-select';
import { DetailsPage } from '@app/feature/details-page';
import { HoursRow, NumberRow, RowGroup, SelectRow, SettingsForm, TextRow, ToggleRow, ValueRow } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { SwitchEditor } from '../switch-editor';
import type { SwitchchannelPara } from '../switch-model';

/** One switch channel with its settings. */
@Component({
  selector: 'app-switch-details',
  imports: [
    HoursRow,
    NumberRow,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    SpFunctionSelectComponent,
    SpSubFunctionSelectComponent,
    TextRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [SwitchEditor],
  templateUrl: './switch-details.html',
})
export class SwitchChannelsPage extends DetailsPage<SwitchchannelPara> {
  protected readonly editor = inject(SwitchEditor);
  protected readonly form = this.editor.form;
  protected readonly channel = this.editor.copy;
  protected readonly feeders = computed(() =>
    this.editor.feeders().map(({ index, name, description }) => ({ value: index, text: description || name })),
  );
}
