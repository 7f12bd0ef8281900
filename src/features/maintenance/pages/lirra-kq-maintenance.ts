/*
 * Shows the maintenances of a luminaire by channel: a group for each channel, and in it a row for
 * each maintenance. The editor is provided by the component itself, so it lives as long as the
 * page. The constructor starts the reading, the form follows known() and savable(), and saving
 * goes through writePage(). A percentage can be entered only while its row is ticked.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { NumberRow, RowGroup, SettingsForm, UsedRow } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { getColorNameForChannel } from '@core/model/light-colors';
import { LirraKQMaintenanceEditor } from '../lirra-kq-maintenance';

/** What the maintenances of an old luminaire do to its channels. */
@Component({
  selector: 'app-lirra-kq-maintenance',
  imports: [NumberRow, PageHeader, RowGroup, SettingsForm, TranslatePipe, UsedRow],
  providers: [LirraKQMaintenanceEditor],
  template: `
    <ion-header [heading]="'MAINTENANCE.TITLE' | translate" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <div class="lines">
        @for (channel of editor.rows(); track channel) {
          <app-row-group [heading]="('ILLUMINATION.ILLUMINATION' | translate) + ' ' + ($index + 1) + colorOf($index)">
            @for (maintenance of channel.maintenances; track maintenance.number) {
              @let label = ('MAINTENANCE.TITLE' | translate) + ' ' + maintenance.number;
              <app-used-row
                unused="MAINTENANCE.INACTIVE"
                [label]="label"
                [used]="maintenance.used().value()"
                (usedChange)="maintenance.used().controlValue.set($event)"
              >
                @if (maintenance.used().value()) {
                  <app-number-row unit="%" [label]="label" [field]="maintenance.percent" />
                }
              </app-used-row>
            }
          </app-row-group>
        }
      </div>
    </app-settings-form>
  `,
})
export class LirraKQMaintenancePage {
  private readonly device = inject(DEVICE);
  private readonly translate = inject(TranslateService);
  protected readonly editor = inject(LirraKQMaintenanceEditor);

  constructor() {
    this.editor.readPage('known');
  }

  /**
   * What follows the number of a channel in its heading. The index counts from 0, while the
   * heading shows it plus 1.
   */
  protected colorOf(channel: number): string {
    const name = getColorNameForChannel(this.device, channel);
    // An empty name is returned as it is, so that no empty brackets appear. Otherwise the
    // translated name follows after a space, as in " (Blue)".
    return name && ` (${this.translate.instant(name)})`;
  }
}
