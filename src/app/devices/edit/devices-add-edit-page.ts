import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { exhaustMap, timer } from 'rxjs';
import {
  type Choice,
  NO_DEVICE_NEEDED,
  NumberRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  ToggleRow,
} from '@app/forms';
import { askBeforeLeaving, Navigation } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { PageHeader } from '@app/widgets/page-header';
import {
  QUARVDEVICE_COMMUNICATIONPROTOCOL_AUTO,
  QUARVDEVICE_COMMUNICATIONPROTOCOL_TCP_10001,
  QUARVDEVICE_COMMUNICATIONPROTOCOL_WEBSOCKET_80,
} from '@core/link/connection-types';
import { CONSTANTS } from '@core/model/constants';
import type { DeviceModel } from '@core/model/device-models';
import { DeviceEditor } from './device-editor';

/** How a device is called and reached. Opened for one of the list, or with the model of a new one. */
@Component({
  selector: 'app-devices-add-edit',
  imports: [
    IonButton,
    IonIcon,
    IonItem,
    NumberRow,
    PageHeader,
    RowGroup,
    SelectRow,
    SettingsForm,
    TextRow,
    ToggleRow,
    TranslatePipe,
  ],
  providers: [DeviceEditor, NO_DEVICE_NEEDED],
  templateUrl: './devices-add-edit-page.html',
  styleUrl: './devices-add-edit-page.css',
})
export class DevicesAddEditPage implements OnInit {
  readonly deviceIndex = input<number>();
  readonly deviceModel = input<DeviceModel>();

  protected readonly editor = inject(DeviceEditor);
  private readonly navigation = inject(Navigation);
  private readonly alerts = inject(Alerts);
  private readonly logging = inject(LoggingProvider);
  private readonly translate = inject(TranslateService);

  protected readonly protocols = computed((): Choice<number>[] => {
    const key = 'DEVICES.VIEW_ADD_EDIT.COMMUNICATION_PROTOCOLS';
    const choice = (value: number, name: string, port: number | string) => ({ value, text: `${name} (${port})` });
    const port = this.editor.actualPort();
    const choices = [choice(QUARVDEVICE_COMMUNICATIONPROTOCOL_AUTO, this.translate.instant(`${key}.AUTO`), port)];
    if (this.editor.hasWebSocket())
      choices.push(
        choice(QUARVDEVICE_COMMUNICATIONPROTOCOL_WEBSOCKET_80, this.translate.instant(`${key}.WEBSOCKET`), port),
      );
    // Older lists hold it; nobody needs to choose it any more.
    if (this.editor.copy().CommunicationProtocol === QUARVDEVICE_COMMUNICATIONPROTOCOL_TCP_10001)
      choices.push(choice(QUARVDEVICE_COMMUNICATIONPROTOCOL_TCP_10001, 'TCP', CONSTANTS.TCP_SWMBUS_SERVER_PORT));
    return choices;
  });

  constructor() {
    // A new device that isn't saved is no loss.
    askBeforeLeaving(() => !this.editor.isNew() && this.editor.changed());
    timer(500, 2000)
      .pipe(
        exhaustMap(() => this.editor.detect()),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnInit(): void {
    this.editor.open(this.deviceIndex(), this.deviceModel());
  }

  protected save(): void {
    this.logging.log('userActions', `devices-add-edit ${this.editor.isNew() ? 'add' : 'update'} device`);
    this.editor.save();
    void this.navigation.back();
  }

  protected async showConfirm(): Promise<void> {
    const { TITLE, MESSAGE } = this.translate.instant('DEVICES.VIEW_ADD_EDIT.CONFIRM_REMOVE');
    if (!(await this.alerts.ask(TITLE, MESSAGE))) return;
    this.editor.remove();
    await this.navigation.back();
  }

  protected portLabel(which: 'INTERN' | 'EXTERN'): string {
    const texts = this.translate.instant('DEVICES.VIEW_ADD_EDIT.PORT');
    return `${texts.TITLE} [${texts[which]}]`;
  }
}
