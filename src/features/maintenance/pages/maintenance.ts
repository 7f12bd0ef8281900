/*
 * Shows one maintenance with its settings and, for each group of outputs, how many of them it
 * takes over. The editor holds the record: usedIn() counts in what copy() gives, and edit() hands
 * the same to a modal and puts the returned changes back. Which groups and settings are offered is
 * decided once, from the device, when the page is created. Whether the line is cut comes from the
 * running maintenances, not from the record.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { LinkRow } from '@app/feature/link-row';
import { ChoiceRows, NumberRow, PickRow, RowGroup, SettingsForm, TextRow, ToggleRow, ValueRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { watchesPower } from '@core/model/device-abilities';
import { Family, isLuminaire } from '@core/model/family';
import { MaintenanceButton } from '../maintenance-button';
import { MaintenanceEditor } from '../maintenance-editor';
import type { MaintenancePara } from '../maintenance-model';
import { runningMaintenancesOf } from '../maintenance.provider';
import { type OutputGroup, outputsOf } from '../outputs';
import { MaintenanceAdvancedModal } from '../pages';

interface Group {
  readonly name: OutputGroup;
  readonly text: string;
}

const OF_CONTROLLERS: readonly Group[] = [
  { name: 'switches', text: 'MAINTENANCE.SWITCHES' },
  { name: 'oneToTen', text: 'MAINTENANCE.ONE_TO_TEN_V' },
  { name: 'lightbar', text: 'MAINTENANCE.LIGHTBAR' },
];
const OF_LUMINAIRES: readonly Group[] = [{ name: 'channels', text: 'MAINTENANCE.LIRRA_CHANNELS' }];

/** One maintenance: it starts and stops here, and what it does meanwhile is chosen. */
@Component({
  selector: 'app-maintenance',
  imports: [
    ChoiceRows,
    LinkRow,
    MaintenanceButton,
    NumberRow,
    PageHeader,
    PickRow,
    RowGroup,
    SettingsForm,
    TextRow,
    ToggleRow,
    TranslatePipe,
    ValueRow,
  ],
  providers: [MaintenanceEditor],
  templateUrl: './maintenance.html',
})
export class MaintenancePage extends DetailsPage<MaintenancePara> {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  /**
   * Fields are initialised from top to bottom, so `device` has to stay above this one and the
   * others made from it, and `editor` above `form`.
   */
  private readonly running = runningMaintenancesOf(this.device);
  protected readonly editor = inject(MaintenanceEditor);
  protected readonly form = this.editor.form;
  protected readonly isNumbered = this.device.family !== Family.MedrixMini;
  protected readonly watchesPower = watchesPower(this.device);
  protected readonly groups = isLuminaire(this.device) ? OF_LUMINAIRES : OF_CONTROLLERS;
  /**
   * The position is the value that gets chosen: INSTANT is 0, MANUAL 1 and DELAYED 2. Another
   * order would change what the choices mean.
   */
  protected readonly powercutModes = ['INSTANT', 'MANUAL', 'DELAYED'].map((mode, value) => ({
    value,
    text: `MAINTENANCE.POWERCUT_MONITORING.MODES.${mode}`,
  }));

  /**
   * Goes by `editor.stored` and not by copy(). Gives "-" when the maintenance isn't activated by a
   * powercut, "---" when isLineCut() answers null, and otherwise the key of a text that still has
   * to be translated.
   */
  protected powercutState(): string {
    if (!this.editor.stored.ActivatedDuringPowercut) return '-';
    const isCut = this.running.isLineCut(this.index());
    return isCut === null ? '---' : `MAINTENANCE.POWERCUT_MONITORING.STATES.${isCut ? 'POWERCUT' : 'OK'}`;
  }

  /** How many outputs of the group it takes over. */
  protected usedIn(group: OutputGroup): string {
    const record = this.editor.copy();
    // Outputs without fields in the record are left out before the count, so they don't add to it.
    const count = outputsOf(this.device, group, record).filter(({ used }) => record[used]).length;
    return count ? `${count}` : this.translate.instant('SHARED.NONE');
  }

  protected async edit(group: OutputGroup): Promise<void> {
    const changes = await this.modals.open(MaintenanceAdvancedModal, { group, maintenance: this.editor.copy() });
    // A modal that ends without a result leaves the editor as it was.
    if (changes) this.editor.editFields(changes);
  }
}
