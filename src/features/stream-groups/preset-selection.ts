/*
 * Offers wave presets for the set being edited and keeps people's own ones in the storage. Reading
 * the storage fills `presets`, `shown` narrows them to what is supported, and a tap copies the
 * values of one into the form of the set. Saving and deleting both go through change(), which
 * reworks the stored list first and then the signal. Until the list has been read, the built-in
 * presets are shown and the save button is disabled.
 */
import { booleanAttribute, Component, computed, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe } from '@ngx-translate/core';
import { Alerts } from '@app/services/alerts';
import { OverlaysProvider } from '@app/services/overlays';
import { QuarvStorage } from '@app/services/storage';
import { AccordionListComponent } from '@app/widgets/accordion-list';
import {
  BUILT_IN_PRESETS,
  isForOldFirmware,
  numberedName,
  presetOf,
  type PumpPresetTemplate,
  settingsOf,
  withBuiltIn,
  withPreset,
} from './pump-presets';
import type { CurrentPumpGroupParaSet } from './stream-group-model';
import { PRESET_ICONS } from './stream-icons';

const BUILT_IN_KEY = '_presets_PumpPresets';
const CUSTOM_KEY = '_presets_PumpPresetsCustom';
const TEXTS = 'STREAM_GROUPS.MODAL_INTERVAL';
/**
 * Ends in a number on purpose of the naming: if it is taken and not to be overwritten,
 * numberedName() cuts the 1 off and goes on to "Custom 2".
 */
const UNNAMED = 'Custom 1';

type Presets = readonly PumpPresetTemplate[];

/** Ready patterns of waves for the set that is being edited. People save their own ones on the phone. */
@Component({
  selector: 'app-preset-selection',
  imports: [AccordionListComponent, IonButton, IonIcon, IonItem, TranslatePipe],
  template: `
    <div class="group-head">
      <h2>{{ 'STREAM_GROUPS.GROUPS.PRESETS' | translate }}</h2>
      <ion-button type="button" fill="clear" [disabled]="!presets()" (click)="saveCurrentPreset()">{{
        'STREAM_GROUPS.MODAL_INTERVAL.SAVE_PRESET' | translate
      }}</ion-button>
    </div>
    <accordion-list [title]="'STREAM_GROUPS.MODAL_INTERVAL.PRESET' | translate" [(expanded)]="expanded">
      <div class="group">
        @for (preset of shown(); track preset.Description) {
          <div>
            <ion-item button [detail]="false" (click)="loadPreset(preset)">
              <ion-icon slot="start" color="primary" [name]="icons[preset.ImageIndex]" aria-hidden="true" />
              {{ preset.Description }}
            </ion-item>
            <ion-button
              fill="clear"
              color="danger"
              [disabled]="!preset.CanBeDeleted"
              [attr.aria-label]="('SHARED.BUTTONS.DELETE' | translate) + ' ' + preset.Description"
              (click)="deletePreset(preset)"
            >
              <ion-icon slot="icon-only" name="trash" aria-hidden="true" />
            </ion-button>
          </div>
        }
      </div>
    </accordion-list>
  `,
  styles: `
    .group > div {
      display: flex;
      align-items: center;
    }
    ion-item {
      flex: 1;
    }
    ion-icon {
      font-size: 24px;
    }
  `,
})
export class PresetSelection {
  /**
   * The field itself and not its value, since loading a preset and naming one both write to the
   * form.
   */
  readonly set = input.required<FieldTree<CurrentPumpGroupParaSet>>();
  /**
   * The bare attribute in a template counts as true. Where it is left out, as on the page without
   * intervals, only presets for old firmware are shown.
   */
  readonly wavePatternAndIntensitySupported = input(false, { transform: booleanAttribute });
  /**
   * Limits the names that get a number on saving, so that a numbered name still fits.
   */
  readonly mostLetters = input.required<number>();

  private readonly storage = inject(QuarvStorage);
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);

  protected readonly icons = PRESET_ICONS;
  protected readonly expanded = signal(false);
  /** Nothing until they are read: a list that isn't known must not take the place of the stored one. */
  protected readonly presets = signal<Presets | undefined>(undefined);
  /**
   * Without support for patterns, three of the seven built-in presets remain, those with the
   * random pattern. People's own presets pass the same test.
   */
  protected readonly shown = computed(() =>
    (this.presets() ?? BUILT_IN_PRESETS).filter(
      (preset) => this.wavePatternAndIntensitySupported() || isForOldFirmware(preset),
    ),
  );

  constructor() {
    // Not waited for: the reading below uses another key and doesn't depend on it.
    void this.storage.set(BUILT_IN_KEY, BUILT_IN_PRESETS);
    // With nothing stored the list is just the built-in presets. If reading fails, the signal
    // stays undefined, and so the save button stays disabled.
    void this.storage
      .load<Presets>(CUSTOM_KEY)
      .then((stored = []) => this.presets.set(withBuiltIn(stored)))
      .catch((error: unknown) => console.warn('presets not read', error));
  }

  protected async loadPreset(preset: PumpPresetTemplate): Promise<void> {
    if (!(await this.alerts.ask(`${TEXTS}.CONFIRM_LOAD_PRESET.MESSAGE`))) return;
    const set = this.set()();
    // The spread order matters: the preset wins where it has a field, and the rest, such as the
    // times and the activation mode, stays as it is in the set.
    set.controlValue.set({ ...set.value(), ...settingsOf(preset) });
    this.expanded.set(false);
  }

  protected async saveCurrentPreset(): Promise<void> {
    // The trim serves the test alone. A name of spaces becomes the default one, while " Wave"
    // keeps its space.
    const description = this.set()().value().description.trim() ? this.set()().value().description : UNNAMED;
    // Goes into the form before presetOf() reads the set, so that the set and the preset carry the
    // same name.
    this.set().description().value.set(description);
    const preset = presetOf(this.set()().value());
    // The list is known here because the button is disabled until it has been read.
    const before = this.presets()!.find(({ Description }) => Description === description);
    // A built-in preset can't be overwritten, so nobody is asked and the new one gets a number:
    // "Lagoon" is saved as "Lagoon 1" if that is free and fits. One's own preset is replaced after
    // a yes and numbered after a no.
    const isFree =
      !before || (before.CanBeDeleted && (await this.alerts.ask(`${TEXTS}.CONFIRM_PRESET_OVERWRITE.MESSAGE`)));
    // The number is sought in the list that change() has just read, which may hold more names than
    // the signal did when the question was asked.
    await this.change((presets) =>
      withPreset(presets, {
        ...preset,
        Description: isFree ? description : numberedName(presets, description, this.mostLetters()),
      }),
    );
    this.expanded.set(true);
  }

  /**
   * The name is enough to find the preset, as no two in the list share one. A built-in one would
   * come back with the next withBuiltIn(), and its button is disabled.
   */
  protected async deletePreset({ Description }: PumpPresetTemplate): Promise<void> {
    if (await this.alerts.ask(`${TEXTS}.CONFIRM_PRESET_DELETE.MESSAGE`))
      await this.change((presets) => presets.filter((preset) => preset.Description !== Description));
  }

  /** Changes what is stored by then: another page may have saved one too. */
  private async change(change: (presets: Presets) => Presets): Promise<void> {
    // The signal follows only after the store has finished, so a write that throws leaves the
    // shown list as it was.
    const isStored = await this.storage.update<Presets>(CUSTOM_KEY, async (stored = [], store) => {
      // The built-in presets are thus stored along with the others. They don't pile up, because
      // withBuiltIn() keeps the first of each name.
      const presets = change(withBuiltIn(stored));
      await store(presets);
      this.presets.set(presets);
    });
    if (!isStored) this.overlays.notStoredToast();
  }
}
