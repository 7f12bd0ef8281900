import { Component, computed, inject, input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  NumberRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  ToggleRow,
  ValueRow,
  WritePermissionRequired,
} from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { PageHeader } from '@app/widgets/page-header';
import { SpFunctionSelectComponent } from '../sp-function-select';
import { SpSubFunctionSelectComponent } from '../sp-sub-function-select';
import { SwitchEditor } from '../switch-editor';
import type { SwitchchannelPara } from '../switch-model';

/** One switch channel with its settings. */
@Component({
  selector: 'app-switch-details',
  imports: [
    IonButton,
    IonIcon,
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
    WritePermissionRequired,
  ],
  providers: [SwitchEditor],
  templateUrl: './switch-details.html',
})
export class SwitchChannelsPage {
  readonly switchIndex = input(0);
  /** Hears of each read, so that the page below shows the same. */
  readonly callback = input<(index: number, channel: SwitchchannelPara) => void>();

  private readonly alerts = inject(Alerts);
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

  /** Unsaved edits stay when the user comes back to them. */
  ionViewWillEnter(): void {
    if (!this.editor.changed()) this.editor.open(this.switchIndex(), this.callback());
  }

  /** The device counts on from what the user enters, once that is saved. */
  protected async setOHM(): Promise<void> {
    const { TITLE: header, MESSAGE: message } = this.translate.instant('SHARED.PROMPT_OHM');
    const { ohmMin: min, ohmMax: max } = this.editor.limits;
    const hours = await this.alerts.askNumber({ header, message, value: 0, min, max });
    if (hours !== undefined) this.form.operationHourMeter().controlValue.set(hours);
  }
}
