/*
 * Puts the settings of one stream group into a single form that is saved as a whole through the
 * editor. The page provides its own StreamGroupTabsProvider, and the parts inside inject that same
 * instance, so they all work on one copy. Just the set at place 0 is handed down, and the parts
 * that depend on it stay away while there is none. The pump assignment is shown either way.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { SettingsForm } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { IntervalSettings } from '../interval-settings';
import { NocturnalDecreaseSettings } from '../nocturnal-decrease-settings';
import { PresetSelection } from '../preset-selection';
import { PumpAssignment } from '../pump-assignment';
import type { StreamGroupPara } from '../stream-group-model';
import { StreamGroupTabsProvider } from '../stream-group-tabs.provider';

/** One stream group of a device that knows no intervals: all of it on one page. */
@Component({
  selector: 'app-stream-group-settings',
  imports: [
    IntervalSettings,
    NocturnalDecreaseSettings,
    PageHeader,
    PresetSelection,
    PumpAssignment,
    SettingsForm,
    TranslatePipe,
  ],
  providers: [StreamGroupTabsProvider],
  template: `
    <ion-header [heading]="('STREAM_GROUPS.STREAM_GROUP' | translate) + ' ' + (index() + 1)" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      @if (editor.intervals.sets[0]; as standard) {
        <app-interval-settings [set]="standard" />
        <app-nocturnal-decrease-settings />
        <app-preset-selection [set]="standard" [mostLetters]="editor.limits.descriptionMaxLength" />
      }
      <app-pump-assignment />
    </app-settings-form>
  `,
})
export class StreamGroupSettingsPage extends DetailsPage<StreamGroupPara> {
  /**
   * Comes from this component's own providers, so it is made with the page and ends with it.
   */
  protected readonly editor = inject(StreamGroupTabsProvider);
}
