/*
 * Shows the design form of the touch display: theme, background and colours. The editor comes from
 * the page around it and is the one that the general tab uses, so both tabs work on the same copy.
 * The rows are bound to fields of its form, and saving goes through the editor's writePage.
 */
import { Component, inject } from '@angular/core';
import { DEVICE_COLORS } from '@app/feature/device-colors';
import { type Choice, ColorRow, RowGroup, SegmentRow, SelectRow, SettingsForm, ToggleRow } from '@app/forms';
import { MedrixTouchTabsProvider } from '../touch-display-tabs.provider';

/**
 * Used for the texts built in the class; the template spells its keys out in full.
 */
const TEXTS = 'MEDRIX_TOUCH.VIEW_DESIGN';
/** By their numbers. */
const THEMES = ['MARBLE', 'ORGANISM', 'CARIBBEAN', 'BLUERAYS', 'CORALS', 'TETRA', 'AMAZONAS', 'STINGRAY'];

/** Theme and colours of the touch display. */
@Component({
  selector: 'app-medrix-touch-design',
  imports: [ColorRow, RowGroup, SegmentRow, SelectRow, SettingsForm, ToggleRow],
  template: `
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group heading="MEDRIX_TOUCH.VIEW_DESIGN.GROUPS.THEME">
        <app-select-row label="MEDRIX_TOUCH.VIEW_DESIGN.THEME" [field]="form.Theme" [choices]="themes" />
        <app-segment-row
          label="MEDRIX_TOUCH.VIEW_DESIGN.BACKGROUND"
          [field]="form.UseUniColorBG"
          [choices]="backgrounds"
        />
        <app-color-row
          label="MEDRIX_TOUCH.VIEW_DESIGN.THEME_COLOR"
          [field]="form.StandardBGColor"
          [presetColors]="presetColors"
        />
      </app-row-group>

      <app-row-group heading="MEDRIX_TOUCH.VIEW_DESIGN.GROUPS.COLORS">
        <app-toggle-row label="MEDRIX_TOUCH.VIEW_DESIGN.CUSTOM_COLORS" [field]="form.UseCustomSettings" />
        @for (color of colors; track color.label) {
          <app-color-row [label]="color.label" [field]="color.field" [presetColors]="presetColors" />
        }
      </app-row-group>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class MedrixTouchDesign {
  protected readonly editor = inject(MedrixTouchTabsProvider);
  /**
   * Has to stand above colors, whose initializer reads fields of this form while the component is
   * being created.
   */
  protected readonly form = this.editor.design;
  protected readonly presetColors = DEVICE_COLORS;
  /**
   * The place in the list is the number that the display stores, so a new name may go to the end
   * but not in between. CARIBBEAN at place 2 becomes value 2 with the text
   * MEDRIX_TOUCH.VIEW_DESIGN.THEMES.CARIBBEAN.
   */
  protected readonly themes = THEMES.map((name, value): Choice<number> => ({ value, text: `${TEXTS}.THEMES.${name}` }));
  /**
   * Numbers in place of a flag, as UseUniColorBG is held as 0 or 1. The display has this code and
   * the one for StandardBGColor from firmware 102 on.
   */
  protected readonly backgrounds: readonly Choice<number>[] = [
    { value: 0, text: `${TEXTS}.THEME_IMAGE` },
    { value: 1, text: `${TEXTS}.THEME_COLOR` },
  ];
  /**
   * In the order of the rows on the screen. The template tracks them by label, so no label may
   * occur twice.
   */
  protected readonly colors = [
    { label: `${TEXTS}.COLOR_MAINFONT`, field: this.form.MainFontColor },
    { label: `${TEXTS}.COLOR_UNDERBUTTON`, field: this.form.UnderButtonFontColor },
    { label: `${TEXTS}.COLOR_INBUTTON`, field: this.form.InButtonFontColor },
    { label: `${TEXTS}.COLOR_CHARTFONT`, field: this.form.ChartFontColor },
    { label: `${TEXTS}.COLOR_CHARTGRID`, field: this.form.ChartGridColor },
    { label: `${TEXTS}.COLOR_CHARTGRAPH`, field: this.form.ChartGraphColor },
    { label: `${TEXTS}.COLOR_REMOTEFG`, field: this.form.RemoteFGColor },
    { label: `${TEXTS}.COLOR_REMOTEBG`, field: this.form.RemoteBGColor },
  ];
}
