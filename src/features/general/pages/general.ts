import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { addIcons } from 'ionicons';
import { lockClosed, lockOpen } from 'ionicons/icons';
import { DEVICE_COLORS } from '@app/feature/device-colors';
import { DetailsPage } from '@app/feature/details-page';
import { DeviceTasks } from '@app/feature/device-tasks';
import { DisplayBrightnessRows } from '@app/feature/display-brightness-rows';
import {
  ChoiceRows,
  ColorRow,
  DateRow,
  NumberRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  SliderRow,
  TimeRow,
  ToggleRow,
  WritePermissionRequired,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { isDosingPump } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { choicesFor } from '../general-choices';
import type { GeneralParas } from '../general-codes';
import { GeneralEditor } from '../general-editor';
import { generalOf } from '../general.provider';
import { MasterBrightness } from '../master-brightness';
import { PinModal } from '../pages';

addIcons({ lockClosed, lockOpen });

/** What the owner sets for the device as a whole: its clock, place, alarm tone, lights, radio link and PIN. */
@Component({
  selector: 'app-general',
  imports: [
    ChoiceRows,
    ColorRow,
    DateRow,
    DisplayBrightnessRows,
    IonButton,
    IonIcon,
    NumberRow,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    SliderRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    WritePermissionRequired,
  ],
  providers: [GeneralEditor, MasterBrightness],
  templateUrl: './general.html',
})
export class GeneralPage extends DetailsPage<GeneralParas> {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly tasks = inject(DeviceTasks);
  protected readonly editor = inject(GeneralEditor);
  protected readonly form = this.editor.form;
  protected readonly general = this.editor.copy;
  protected readonly brightness = inject(MasterBrightness);

  protected readonly canIdentify = supports(this.device, 'general', 'identifyLuminaireMinFirmware');
  protected readonly isDosingPump = isDosingPump(this.device);
  protected readonly choices = choicesFor(this.device, inject(TranslateService));
  protected readonly presetColors = DEVICE_COLORS;

  /** Puts the phone's time or date into its row. */
  protected setLocal(field: 'time' | 'date'): void {
    this.form[field]().controlValue.set(dayjs().format());
  }

  protected identifyLuminaire(): void {
    this.device
      .invokeSpecialFunction(DEVICE_DEFS.SF_IDENTIFY)
      .pipe(this.tasks.acting({ failed: 'SHARED.NOT_DONE.MESSAGE' }))
      .subscribe();
  }

  protected async changePin(): Promise<void> {
    const { securityPIN } = this.editor.stored;
    const pin = securityPIN ? `${securityPIN}`.padStart(4, '0').slice(-4) : null;
    const next = await this.modals.open(PinModal, { pin });
    if (next === undefined) return;
    const saved = generalOf(this.device).write(this.editor.stored, { securityPIN: next });
    saved.pipe(this.tasks.saving()).subscribe(() => this.editor.refresh());
  }
}
