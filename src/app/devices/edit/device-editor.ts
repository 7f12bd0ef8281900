import { computed, inject, Injectable, signal } from '@angular/core';
import { form, maxLength, required, schema } from '@angular/forms/signals';
import { hostAddress, RecordEditor, wholeNumber, within } from '@app/forms';
import {
  QUARVDEVICE_COMMUNICATIONPROTOCOL_AUTO as AUTO,
  QUARVDEVICE_COMMUNICATIONPROTOCOL_TCP_10001 as TCP,
} from '@core/link/connection-types';
import { CONSTANTS as c } from '@core/model/constants';
import { type DeviceModel, getModel, isMWebSocketAvailableOnDevice } from '@core/model/device-models';
import { ManagedDevice } from '@core/model/managed-device';
import { QuarvManagedDevicesProvider } from '../managed-devices.provider';
import { WifiModuleApi } from '../wifi-module-api';

/** What the user sets about a device of the list. */
interface DeviceSettings {
  DisplayName: string;
  Host: string;
  Default: boolean;
  /** One of the `QUARVDEVICE_COMMUNICATIONPROTOCOL_` constants. */
  CommunicationProtocol: number;
  Port: number | null;
}

const settingsOf = ({ DisplayName = '', Host = '', Default = false, ...record }: ManagedDevice): DeviceSettings => ({
  DisplayName,
  Host,
  Default,
  CommunicationProtocol: record.CommunicationProtocol,
  Port: Number(record.Port) || 0,
});

/** These come with either Wi-Fi module; of the other models each has its own. */
const MODELS_WITH_EITHER_MODULE: number[] = [c.DEVICEMODEL_MEDRIX4, c.DEVICEMODEL_MEDRIX_ZE];

/** A device of the list, or a new one, while it is being edited. */
@Injectable()
export class DeviceEditor extends RecordEditor<DeviceSettings> {
  private readonly devices = inject(QuarvManagedDevicesProvider);
  private readonly modules = inject(WifiModuleApi);
  private readonly record = signal(new ManagedDevice());
  /** The port that the device's Wi-Fi module names itself. */
  private readonly reportedPort = signal<number | undefined>(undefined);

  // Not stored, and so no edits: whether the section is open, and which Wi-Fi module the device has.
  readonly advanced = form(signal(false));
  readonly isEsp32Module = form(signal(false));

  readonly settings = this.formFor(
    schema<DeviceSettings>((row) => {
      required(row.DisplayName);
      maxLength(row.DisplayName, 32);
      required(row.Host);
      hostAddress(row.Host);
      within(row.Port, () => ({ min: 0, max: 65535 }));
      wholeNumber(row.Port);
    }),
  );

  readonly isNew = computed(() => this.record().ID === undefined);
  readonly hasWebSocket = computed(() => isMWebSocketAvailableOnDevice(this.record().DeviceModel));
  readonly HasEsp32ModuleOption = computed(
    () => this.isOfNewerKind() || MODELS_WITH_EITHER_MODULE.includes(this.record().DeviceModel),
  );
  /** The port at which the device is reached now. */
  readonly actualPort = computed(() => this.reportedPort() ?? this.standardPort());
  private readonly isOfNewerKind = computed(
    () => getModel(this.record().DeviceModel)?.DefaultPort === c.ESP32_WS_SERVER_PORT,
  );
  private readonly standardPort = computed(() => {
    if (!this.hasWebSocket() || this.copy().CommunicationProtocol === TCP) return Number(c.TCP_SWMBUS_SERVER_PORT);
    return Number(this.isEsp32Module().value() ? c.ESP32_WS_SERVER_PORT : c.ESP8266_WS_SERVER_PORT);
  });

  constructor() {
    super(settingsOf(new ManagedDevice()));
  }

  /** Edits a device of the list, or a new one of a model. */
  open(id?: number, model?: DeviceModel): void {
    const stored = id === undefined ? undefined : this.devices.getDeviceByID(id);
    this.record.set(stored ?? newDevice(model));
    this.load(settingsOf(this.record()));
    this.isEsp32Module().value.set(this.isOfNewerKind());
  }

  /** Closing the section leaves the protocol to the app again, and no port behind that nobody could see to correct it. */
  advancedToggled(): void {
    if (this.advanced().value()) return;
    const { CommunicationProtocol, Port } = this.settings;
    if (CommunicationProtocol().value() !== AUTO) CommunicationProtocol().controlValue.set(AUTO);
    if (Port().invalid()) this.setDefaultPort();
  }

  setDefaultPort(): void {
    this.settings.Port().controlValue.set(this.standardPort());
  }

  /** Asks the Wi-Fi module at the address as it is typed what it is. Without an answer nothing changes. */
  async detect(): Promise<void> {
    if (!this.hasWebSocket()) return;
    const status = await this.modules.status(this.copy().Host).catch(() => undefined);
    if (!status) return;
    const { Module, NetworkServices } = status;
    this.reportedPort.set(NetworkServices.mDNS.ws);
    // Only the newer kind names its board.
    if (Module.WiFiFirmwareVersion) this.isEsp32Module().value.set(Module.module_type !== undefined);
  }

  save(): void {
    const { Port, ...changes } = this.changes();
    const record: ManagedDevice = { ...this.record(), ...changes };
    if (Port !== undefined) record.Port = String(Port);
    if (this.isNew()) this.devices.addDevice(record);
    else {
      // Another device may answer at another address.
      if (changes.Host !== undefined || Port !== undefined) record.MyQuarvID = record.SerialNumber = undefined;
      this.devices.updateDevice(record.ID!, record);
    }
    this.load(this.copy());
  }

  remove(): void {
    this.devices.removeDevice(this.record().ID!);
    this.load(this.copy());
  }
}

function newDevice({ ID, DefaultHost, DefaultPort, ConnectionType } = getModel(0)!): ManagedDevice {
  const defaults = { DeviceModel: ID, Host: DefaultHost, Port: DefaultPort, ConnectionType };
  return Object.assign(new ManagedDevice(), defaults);
}
