/*
 * Shows and edits the settings held by whichever editor its parent passes in, so the same form
 * serves both lightbars. Changes go into that editor's form, while the injected controller editor
 * is shared by both forms on the page. Which types can be chosen depends on the device, which is
 * asked once, when the form is made.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { LinkRow } from '@app/feature/link-row';
import { NumberRow, RowGroup, SelectRow, SettingsForm } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { knowsLightbar3 } from '@core/model/device-abilities';
import { LightChoices } from './light-choices';
import type { LightbarChannel } from './lightbar-channels';
import { knowsCorvane, LIGHTBAR_TYPE } from './lightbar-codes';
import { ControllerLightbarEditor, type LightbarEditor } from './lightbar-editor';

/** The settings of one lightbar, on the controller or on its bus. "Save" saves both. */
@Component({
  selector: 'app-lightbar-form',
  imports: [IonItem, IonToggle, LinkRow, NumberRow, RowGroup, SelectRow, SettingsForm, TranslatePipe],
  templateUrl: './lightbar-form.html',
  styles: ':host { display: contents; }',
})
export class LightbarForm {
  readonly editor = input.required<LightbarEditor>();
  /** The controller's port for it is chosen on the system page. */
  readonly hasPort = input(false);

  private readonly device = inject(DEVICE);
  private readonly translate = inject(TranslateService);
  protected readonly saving = inject(ControllerLightbarEditor);
  protected readonly choices = inject(LightChoices).all;
  protected readonly hasTypes = knowsCorvane(this.device);
  /**
   * A device that doesn't know LIGHTBAR3 is offered three types, one that does four.
   */
  protected readonly types = [
    { value: LIGHTBAR_TYPE.NONE, text: 'LIRRA_LIGHTBAR.TYPES.NONE' },
    { value: LIGHTBAR_TYPE.LIGHTBAR1AND2, text: 'LIRRA_LIGHTBAR.TYPES.LIGHTBAR' },
    { value: LIGHTBAR_TYPE.CORVANE, text: 'LIRRA_LIGHTBAR.TYPES.CORVANE' },
    ...(knowsLightbar3(this.device)
      ? [{ value: LIGHTBAR_TYPE.LIGHTBAR3, text: 'LIRRA_LIGHTBAR.TYPES.LIGHTBAR3' }]
      : []),
  ];
  /**
   * Read through editor(), so it follows when the parent passes another editor.
   */
  protected readonly type = computed(() => this.editor().copy().lirraLightbarType);

  protected setPresent(isPresent: boolean): void {
    // Whatever type was set before is replaced: CORVANE switched off and on again ends at
    // LIGHTBAR1AND2.
    const type = isPresent ? LIGHTBAR_TYPE.LIGHTBAR1AND2 : LIGHTBAR_TYPE.NONE;
    this.editor().form.lirraLightbarType().controlValue.set(type);
  }

  /**
   * A channel without a splitter must have a color, which is a translation key. With splitter [1,
   * 7] the name is the two translated words with their numbers: SPLITTER 1 - CHANNEL 7.
   */
  protected nameOf({ color, splitter }: Omit<LightbarChannel, 'index'>): string {
    if (!splitter) return this.translate.instant(color!);
    const [output, channel] = splitter;
    const [one, other] = ['SPLITTER', 'CHANNEL'].map((word) => this.translate.instant(`LIRRA_LIGHTBAR.${word}`));
    return `${one} ${output} - ${other} ${channel}`;
  }
}
