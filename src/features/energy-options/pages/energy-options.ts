import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { Held } from '@app/feature/held';
import {
  ChoiceRows,
  NumberRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  ToggleRow,
  ValueRow,
  WritePermissionRequired,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { Family } from '@core/model/family';
import { manualIllumination } from '@features/illumination/illumination.provider';
import { EnergyEditor } from '../energy-editor';
import { profilesOf } from '../energy-profiles';
import { PowerBalancingModal } from '../pages';

const choices = (...texts: string[]) => texts.map((text, value) => ({ value, text }));

/** How much power a luminaire may use, how warm it may become, and how its colours are balanced. */
@Component({
  selector: 'app-energy-options',
  imports: [
    ChoiceRows,
    Held,
    IonButton,
    IonIcon,
    IonItem,
    IonToggle,
    NumberRow,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    ToggleRow,
    TranslatePipe,
    ValueRow,
    WritePermissionRequired,
  ],
  providers: [EnergyEditor],
  templateUrl: './energy-options.html',
  styles: `
    .profiles {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(9rem, 1fr));
      gap: 0 var(--app-gap);
    }
    p {
      margin: var(--app-gap) 0 var(--app-pad);
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
  `,
})
export class EnergyOptionsPage {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  protected readonly editor = inject(EnergyEditor);
  protected readonly form = this.editor.form;
  protected readonly options = this.editor.copy;
  private readonly isKQ7 = this.device.family === Family.KQ7;
  protected readonly canBalance = this.isKQ7 && this.editor.hasFan;

  protected readonly localOrGlobal = choices('ENERGY_OPTIONS.LOCAL', 'ENERGY_OPTIONS.GLOBAL');
  protected readonly pwmModes = choices('ENERGY_OPTIONS.PWM_STANDARD', 'ENERGY_OPTIONS.PWM_PVM');
  protected readonly outputModes = this.isKQ7
    ? choices(
        'ENERGY_OPTIONS.DROPDOWN_MODE.HIGH_EFFICIENCY',
        'ENERGY_OPTIONS.DROPDOWN_MODE.HIGH_OUTPUT',
        'ENERGY_OPTIONS.DROPDOWN_MODE.ALL_OFF',
      )
    : choices('ENERGY_OPTIONS.DROPDOWN_MODE.STANDARD', 'ENERGY_OPTIONS.DROPDOWN_MODE.ALL_OFF');
  protected readonly profiles = profilesOf(this.device);

  constructor() {
    this.editor.readPage('known');
  }

  protected async openPowerBalancingModal(): Promise<void> {
    const factors = await this.modals.open(PowerBalancingModal, { options: this.editor.copy() });
    if (factors) this.editor.editFields(factors);
  }

  /** All channels at once: only then does one see how they are balanced. */
  protected fullBrightness = () =>
    manualIllumination(this.device, () =>
      Array.from({ length: this.device.illuminationCount }, (_, index) => ({ index, brightness: 100 })),
    );
}
