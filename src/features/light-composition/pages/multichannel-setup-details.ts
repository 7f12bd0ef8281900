/*
 * Shows the points of the group as a table, lets channels join or leave it, and offers three ways
 * to change the whole day: a shift, the wizard and the default project of the luminaire. It holds
 * no data of its own; everything is read from the shared `MultichannelSetupTabsProvider` and goes
 * back there. The three ways first wait for a modal or a question and change nothing if that ends
 * without an answer.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import type { ToggleCustomEvent } from '@ionic/angular';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { PlanRows, RowGroup, SettingsForm, timeText, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Alerts } from '@app/services/alerts';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { projectOfLuminaire } from '@core/model/light-mix-project';
import { supports } from '@core/model/limits/supports';
import { IlluminationShiftModal } from '@features/illumination/pages';
import { average, shifted } from '../group-day';
import { MultichannelSetupTabsProvider } from '../multichannel-setup-tabs.provider';
import { ConfigureIlluminationWizardModal } from '../pages';

/** Which channels belong together, and their day in numbers. */
@Component({
  selector: 'app-multichannel-setup-details',
  imports: [IonButton, IonItem, IonToggle, PlanRows, RowGroup, SettingsForm, TranslatePipe, WritePermissionRequired],
  templateUrl: './multichannel-setup-details.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class MultichannelSetupDetails {
  protected readonly tabs = inject(MultichannelSetupTabsProvider);
  private readonly modals = inject(Modals);
  private readonly alerts = inject(Alerts);
  private readonly times = inject(LocaleDateFormatPipe);
  private readonly numbers = inject(LocaleNumberPipe);

  /** Both need to know the light sources. */
  private readonly offers = (firmware: 'wizardMinFirmware' | 'defaultProjectMinFirmware') =>
    supports(this.tabs.device, 'multichannelSetup', firmware) && this.tabs.lightSources().length > 0;
  protected readonly configWizardSupported = computed(() => this.offers('wizardMinFirmware'));
  /**
   * Undefined if the firmware or the light sources rule it out, so that `loadDefaultLCProject`
   * then has nothing to load.
   */
  protected readonly defaultProject = computed(() =>
    this.offers('defaultProjectMinFirmware') ? projectOfLuminaire(this.tabs.device.productId) : undefined,
  );

  protected readonly columns = [
    'MULTICHANNEL_SETUP.VIEW_DETAILS.TABLE_TIMES.TIME',
    'MULTICHANNEL_SETUP.VIEW_DETAILS.TABLE_TIMES.BRIGHTNESS',
  ];
  /**
   * A point of 780 minutes appears as 13:00 in the manner of the locale, beside its average with
   * one decimal.
   */
  protected readonly rows = computed(() =>
    this.tabs
      .points()
      .map((point) => [
        this.times.transform(timeText(point.time), 'LT'),
        `${this.numbers.transform(average(point), '1.1-1')} %`,
      ]),
  );

  /**
   * Members are matched by `resourceIndex`, not by their place in the list: a group of channels 5
   * and 6 has places 0 and 1.
   */
  protected readonly isMember = (index: number): boolean =>
    this.tabs.copy().members.some(({ resourceIndex }) => resourceIndex === index);

  protected belongsToMultichannelChanged({ detail, target }: ToggleCustomEvent, index: number): void {
    // Shows the group itself: a channel that can't be read doesn't join it.
    target.checked = this.isMember(index);
    // `detail` still has what the user asked for, although the toggle itself was set back above.
    this.tabs.setMember(index, detail.checked);
  }

  protected async shiftAllTimes(): Promise<void> {
    const minutes = await this.modals.open(IlluminationShiftModal);
    // No answer and a shift of 0 minutes both leave the points alone, so no edit is recorded for
    // them.
    if (minutes) this.tabs.setPoints(this.tabs.details, shifted(this.tabs.points(), minutes));
  }

  protected async configureNewLamp(): Promise<void> {
    // The names are passed as a function and not as a list, so the wizard also sees those that
    // become known while it is open.
    const lamp = await this.modals.open(ConfigureIlluminationWizardModal, {
      lightSources: this.tabs.lightSources(),
      names: this.tabs.names,
    });
    // The assignment goes along with the project because it holds the undo steps for what the
    // wizard has already written.
    if (lamp) this.tabs.saveLCPSettings(lamp.project, lamp.assignment);
  }

  protected async loadDefaultLCProject(): Promise<void> {
    const project = this.defaultProject();
    // The project is checked first, so nobody is asked about a default that doesn't exist.
    if (project && (await this.alerts.ask('MULTICHANNEL_SETUP.VIEW_DETAILS.ALERT_LOAD_DEFAULT_LC_PROJECT.MESSAGE')))
      this.tabs.saveLCPSettings(project);
  }
}
