import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Choice, NO_DEVICE_NEEDED, RowGroup, SelectRow, SettingsForm, ToggleRow } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { CONSTANTS } from '@core/model/constants';
import { AppSettingsEditor } from './app-settings-editor';

const LANGUAGES: readonly Choice<string>[] = [
  { value: 'en', text: 'SHARED.LANGUAGES.ENGLISH' },
  { value: 'de', text: 'SHARED.LANGUAGES.GERMAN' },
  { value: 'fr', text: 'SHARED.LANGUAGES.FRENCH' },
  { value: 'zh', text: 'SHARED.LANGUAGES.CHINESE' },
  { value: 'it', text: 'SHARED.LANGUAGES.ITALIAN' },
  { value: 'es', text: 'SHARED.LANGUAGES.SPANISH' },
  { value: 'nl', text: 'SHARED.LANGUAGES.DUTCH' },
];

/** The settings of the app itself; needs no device. */
@Component({
  selector: 'app-settings-page',
  imports: [PageHeader, RowGroup, SelectRow, SettingsForm, ToggleRow, TranslatePipe],
  // Who may not write to the connected device may still set up their own app.
  providers: [AppSettingsEditor, NO_DEVICE_NEEDED],
  template: `
    <ion-header [heading]="'APP_SETTINGS.TITLE' | translate" />
    <app-settings-form [savable]="editor.savable()" (save)="editor.save()">
      <app-row-group>
        <app-select-row label="APP_SETTINGS.LANGUAGE" [field]="form.Language" [choices]="languages" />
        <app-toggle-row label="APP_SETTINGS.EXPERT_MODE" [field]="form.ExpertMode" />
        @if (showInsomnia) {
          <app-toggle-row label="APP_SETTINGS.INSOMNIA" [field]="form.Insomnia" />
        }
        <app-toggle-row label="APP_SETTINGS.NETWORK_SAVE_WARNING" [field]="form.ShowNetworkSaveWarning" />
        <app-toggle-row label="APP_SETTINGS.BIGDATA_SAVE_WARNING" [field]="form.ShowBigDataSaveWarning" />
      </app-row-group>
    </app-settings-form>
  `,
})
export class AppSettingsPage {
  protected readonly editor = inject(AppSettingsEditor);
  protected readonly form = this.editor.form;
  protected readonly languages = LANGUAGES;
  protected readonly showInsomnia = !CONSTANTS.RUNNING_AS_WEBINTERFACE;
}
