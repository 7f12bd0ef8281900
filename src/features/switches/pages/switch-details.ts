import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SpFunctionSelectComponent } from '@app/feature/sp-function-select';
import { SpSubFunctionSelectComponent } from '@app/feature/sp-sub-function-select';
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
export class SwitchChannelsPage {
  readonly switchIndex = input(0);
  /** Hears of each read, so that the page below shows the same. */
  readonly callback = input<(index: number, channel: SwitchchannelPara) => void>();

  private readonly translate = inject(TranslateService);
  protected readonly editor = inject(SwitchEditor);
  protected readonly form = this.editor.form;
  protected readonly channel = this.editor.copy;
  protected readonly feeders = computed(() =>
    this.editor.feeders().map((feeder) => ({
      value: feeder,
      text: `${this.translate.instant('SWITCHES.VIEW_DETAILS.FEEDER')} ${feeder + 1}`,
    })),
  );

  ionViewWillEnter(): void {
    this.editor.open(this.switchIndex(), this.callback());
  }
}
