/*
 * Opens the settings form either for one device on the bus or for the connected device's own
 * pumps. The device input decides once, on init, which form and which resources are built, and the
 * editor joins the two for the template.
 */
import { Component, inject, Injector, input, type OnInit, runInInjectionContext } from '@angular/core';
import type { Field } from '@angular/forms/signals';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DeviceResources } from '@app/feature/device-resources';
import { ChoiceRows, NumberRow, RowGroup, SelectRow, SliderRow, ToggleRow } from '@app/forms';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { ConfigEditor } from '../config/config-editor';
import type { ConfigForm } from '../config/config-form';
import { ownPumps } from '../config/dosers';
import { configFormOf, configOf } from '../mxb-config.provider';

/** Sets up a device on the bus, or the pump numbers of the connected doser. */
@Component({
  selector: 'app-mxb-config-modal',
  imports: [ChoiceRows, ModalFrame, NumberRow, RowGroup, SelectRow, SliderRow, ToggleRow, TranslatePipe],
  templateUrl: './mxb-config-modal.html',
})
export class MXBConfigModalPage implements OnInit {
  /** Without one: the connected device itself. */
  readonly device = input<MXBDeviceInfo>();

  private readonly connected = inject(DEVICE);
  private readonly injector = inject(Injector);
  private readonly currentDevice = inject(CURRENT_DEVICE);
  private readonly translate = inject(TranslateService);
  protected config!: ConfigForm;
  protected editor!: ConfigEditor;
  protected name = '';

  /**
   * The input has no value yet in the constructor, so everything that depends on it is built here.
   */
  ngOnInit(): void {
    const on = this.device();
    this.name = on?.deviceName ?? this.currentDevice.deviceName ?? '';
    this.config = on ? configFormOf(this.connected, on) : ownPumps(this.connected);
    // For a bus device the table also carries that device, so reads and writes are addressed to
    // it; otherwise the plain table goes to the connected device.
    const resources = on
      ? configOf(this.connected, this.config, on)
      : new DeviceResources(this.connected, this.config.table);
    // Lifecycle hooks run outside an injection context, so the kept injector provides one for
    // whatever the editor injects while it is being built.
    this.editor = runInInjectionContext(this.injector, () => new ConfigEditor(this.config, resources));
  }

  /** As "Socket 3". */
  protected numbered(text: string, count?: number | null): string {
    // A count of 3 is put behind the translated text; null, undefined and 0 give the key back
    // untranslated.
    return count ? `${this.translate.instant(text)} ${count}` : text;
  }

  // The rows of a form say which kind of value a field holds.
  protected readonly flag = (name: string) => this.editor.form[name] as Field<boolean>;
  /**
   * The cast is not checked at run time. The editor is looked up on each call, so this may exist
   * before init has set it.
   */
  protected readonly number = (name: string) => this.editor.form[name] as Field<number | null>;
}
