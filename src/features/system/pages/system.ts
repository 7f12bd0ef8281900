import { Component, computed, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { LinkRow, type PageLink } from '@app/feature/link-row';
import { type Choice, ChoiceRows, RowGroup, SelectRow, SettingsForm, ValueRow } from '@app/forms';
import { Alerts } from '@app/services/alerts';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { SettingsProvider } from '@app/services/settings';
import { PageHeader } from '@app/widgets/page-header';
import { isMyQuarvConnectionType } from '@core/link/connection-types';
import { watchesPower } from '@core/model/device-abilities';
import { Family, isLargeController } from '@core/model/family';
import { isQuarvDeviceFirmwareUpdateAvailable } from '@core/model/firmware-updates';
import { supports } from '@core/model/limits/supports';
import { ManagedDevice } from '@core/model/managed-device';
import { CloudAccess } from '../cloud/cloud-access';
import { ModelChange } from '../model-change/model-change';
import { COMTYPE, LINEMON_MODE, portsOf, type SystemParas } from '../system-codes';
import { SystemEditor } from '../system-editor';
import { LINKS } from '../system-links';

const TYPES = Object.fromEntries(Object.entries(COMTYPE).map(([name, type]) => [type, name]));
/** People count from 1. */
const numbered = (count: number, first: number): Choice<number>[] =>
  Array.from({ length: count }, (_, i) => ({ value: first + i, text: `${i + 1}` }));

/** Who the device is, what hangs on it, and the ways to what concerns it as a whole. */
@Component({
  selector: 'app-system',
  imports: [
    ChoiceRows,
    CloudAccess,
    LinkRow,
    LocaleDateFormatPipe,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    TranslatePipe,
    ValueRow,
  ],
  providers: [ModelChange, SystemEditor],
  templateUrl: './system.html',
})
export class SystemPage extends DetailsPage<SystemParas> {
  private readonly device = inject(DEVICE);
  private readonly record = inject(CURRENT_DEVICE).managedDevice ?? new ManagedDevice();
  private readonly alerts = inject(Alerts);
  private readonly translate = inject(TranslateService);
  protected readonly editor = inject(SystemEditor);
  protected readonly form = this.editor.form;
  protected readonly system = this.editor.copy;
  protected readonly links: Record<keyof typeof LINKS, PageLink> = LINKS;

  /** Where the app can install firmware it also repeats that, or takes a file that people have. */
  protected readonly update: PageLink = {
    page: 'firmware-update-modal',
    text: 'SYSTEM.UPDATE',
    isModal: true,
    isHarmless: true,
    when: (device) =>
      (device.firmwareVersion ?? 0) < device.latestFirmwareVersion ||
      isQuarvDeviceFirmwareUpdateAvailable(this.record, device),
    inputs: () => ({ target: 'Firmware' }),
  };
  protected readonly canChangeModel = inject(ModelChange).isOffered;
  protected readonly firmware = ((this.device.firmwareVersion ?? 0) / 100).toFixed(2);
  /** Over the cloud the others only tell who they are. */
  protected readonly hasSettings =
    isLargeController(this.device) || !isMyQuarvConnectionType(this.device.socket.getConnectionType());
  protected readonly watchesPower = watchesPower(this.device);
  protected readonly isExpert = inject(SettingsProvider).allSettings().ExpertMode;

  protected readonly ports = computed(() =>
    portsOf(this.device, this.system()).map(({ port, type }, i) => ({
      port,
      label: `${i + 1}. ${this.translate.instant(`SYSTEM.COM_TYPES.${TYPES[type] ?? 'NONE'}`)}`,
      drivesLightbars: type === COMTYPE.SERIAL,
    })),
  );
  protected readonly uses: Choice<number>[] = [
    { value: 0, text: 'SYSTEM.COM_FUNCTIONS.STANDARD' },
    { value: 1, text: 'SYSTEM.COM_FUNCTIONS.LIRRALB' },
  ];
  protected readonly multifunctionModes: Choice<number>[] = [
    { value: 0, text: 'SYSTEM.MULTIFUNCTIONPORTMODE.FEEDER' },
    { value: 1, text: 'SYSTEM.MULTIFUNCTIONPORTMODE.RADIOCONTROLLEDCLOCK' },
  ];
  protected readonly powercutState = computed(() => {
    const isPowercut = this.system().LinemonitorIsPowercut;
    return isPowercut === null ? '---' : `SYSTEM.POWERCUT_STATES.${isPowercut ? 'POWERCUT' : 'OK'}`;
  });
  protected readonly powercutModes: Choice<number>[] = [
    { value: LINEMON_MODE.INACTIVE, text: 'SYSTEM.POWERCUT_MODES.INACTIVE' },
    ...(this.device.family === Family.Medrix4
      ? [{ value: LINEMON_MODE.LINEMON, text: 'SYSTEM.POWERCUT_MODES.LINEMON' }]
      : []),
    { value: LINEMON_MODE.DIGITAL_INPUT, text: 'SYSTEM.POWERCUT_MODES.DIGITAL_INPUT' },
  ];
  protected readonly digitalInputs = numbered(16, 0);
  protected readonly groups = numbered(
    supports(this.device, 'systemRequirements', 'minFirmware_MXBGroupsExtended') ? 15 : 3,
    1,
  );

  /** The devices on the bus stay behind in the old group. */
  protected readonly mayChangeGroup = (group: number): Promise<boolean> => {
    if (group === this.system().MXBGroup) return Promise.resolve(false);
    return this.alerts.ask('SYSTEM.CONFIRM_MXBGROUPCHANGE.MESSAGE');
  };
}
