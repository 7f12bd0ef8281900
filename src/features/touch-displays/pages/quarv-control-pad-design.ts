/*
 * Shows the design form of the control pad: its theme, the background picture and six colours. The
 * editor is the instance provided by the tabs page, so edits made here and in the general tab meet
 * in one copy. The rows write into the form, and saving calls the editor's writePage.
 */
import { Component, inject } from '@angular/core';
import { DEVICE_COLORS } from '@app/feature/device-colors';
import { ColorRow, countedChoices, RowGroup, SelectRow, SettingsForm, ToggleRow } from '@app/forms';
import { ControlPadTabsProvider } from '../control-pad-tabs.provider';

/** Theme and colours of the control pad. */
@Component({
  selector: 'app-quarv-control-pad-design',
  imports: [ColorRow, RowGroup, SelectRow, SettingsForm, ToggleRow],
  template: `
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group heading="QUARV_CONTROL_PAD.VIEW_DESIGN.GROUPS.THEME">
        <app-select-row label="QUARV_CONTROL_PAD.VIEW_DESIGN.THEME" [field]="form.SelectedTheme" [choices]="themes" />
        <app-toggle-row label="QUARV_CONTROL_PAD.VIEW_DESIGN.BACKGROUND_IMAGE" [field]="form.UseBackgroundImage" />
      </app-row-group>

      <app-row-group heading="QUARV_CONTROL_PAD.VIEW_DESIGN.GROUPS.COLORS">
        @for (color of colors; track color.label) {
          <app-color-row [label]="color.label" [field]="color.field" [presetColors]="presetColors" />
        }
      </app-row-group>
    </app-settings-form>
  `,
  styles: ':host { display: contents; }',
})
export class QuarvControlPadDesign {
  protected readonly editor = inject(ControlPadTabsProvider);
  /**
   * Must be initialized before colors, which takes its fields from here.
   */
  protected readonly form = this.editor.design;
  /**
   * The four numbers that can be chosen as the theme, counted from 0. Theme and background picture
   * are saved in the same word as the two sound settings.
   */
  protected readonly themes = countedChoices([0, 1, 2, 3]);
  protected readonly presetColors = DEVICE_COLORS;
  /**
   * One colour row each, in this order and tracked by label, so labels have to differ. The chart's
   * label is shared with the touch display.
   */
  protected readonly colors = [
    { label: 'QUARV_CONTROL_PAD.VIEW_DESIGN.COLOR_TEXT', field: this.form.MainFontColor },
    { label: 'QUARV_CONTROL_PAD.VIEW_DESIGN.COLOR_CONTAINER', field: this.form.ContainerBgColor },
    { label: 'MEDRIX_TOUCH.VIEW_DESIGN.COLOR_CHARTGRAPH', field: this.form.ChartGraphColor },
    { label: 'QUARV_CONTROL_PAD.VIEW_DESIGN.COLOR_INACTIVE', field: this.form.DisabledOrInactiveColor },
    { label: 'QUARV_CONTROL_PAD.VIEW_DESIGN.COLOR_BGTOP', field: this.form.ScreenBgTopColor },
    { label: 'QUARV_CONTROL_PAD.VIEW_DESIGN.COLOR_BGBOTTOM', field: this.form.ScreenBgBottomColor },
  ];
}
