import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { type Choice, NumberRow, RowGroup, SelectRow, TextRow, ToggleRow } from '@app/forms';
import {
  QUARVDEVICE_COMMUNICATIONPROTOCOL_AUTO,
  QUARVDEVICE_COMMUNICATIONPROTOCOL_TCP_10001,
  QUARVDEVICE_COMMUNICATIONPROTOCOL_WEBSOCKET_80,
} from '@core/link/connection-types';
import { CONSTANTS } from '@core/model/constants';
import { DeviceEditor } from './device-editor';

/** How a device is reached, in the form of the `DeviceEditor`. Rows within it stand before the others. */
@Component({
  selector: 'app-connection-rows',
  imports: [IonIcon, IonItem, NumberRow, RowGroup, SelectRow, TextRow, ToggleRow, TranslatePipe],
  template: `
    <app-row-group>
      <ng-content />
      <app-text-row label="DEVICES.VIEW_ADD_EDIT.HOST" type="url" [field]="editor.settings.Host" />
      <app-toggle-row label="DEVICES.VIEW_ADD_EDIT.DEFAULT" [field]="editor.settings.Default" />
      @if (canForward()) {
        <app-toggle-row
          label="DEVICES.VIEW_ADD_EDIT.ADVANCED_CONFIGURATION"
          [field]="editor.advanced"
          (ionChange)="editor.advancedToggled()"
        />
      }
    </app-row-group>
    @if (canForward() && editor.advanced().value()) {
      <p class="info">
        <ion-icon name="information-circle" aria-hidden="true" />
        {{ 'DEVICES.VIEW_ADD_EDIT.COMMUNICATION_PROTOCOL_INFO' | translate }}
      </p>
      <app-row-group>
        @if (editor.HasEsp32ModuleOption()) {
          <app-toggle-row
            label="DEVICES.VIEW_ADD_EDIT.ESP_MODULE_TYPE_SELECTION"
            [field]="editor.isEsp32Module"
            (ionChange)="editor.setDefaultPort()"
          />
        }
        <!-- The select shows the text that its choice had when it was made. -->
        @for (port of [editor.actualPort()]; track port) {
          <app-select-row
            [label]="portLabel('INTERN')"
            [choices]="protocols()"
            [field]="editor.settings.CommunicationProtocol"
          />
        }
        <app-number-row [label]="portLabel('EXTERN')" [field]="editor.settings.Port" />
        <ion-item button [detail]="false" (click)="editor.setDefaultPort()">
          <span class="action">{{ 'DEVICES.VIEW_ADD_EDIT.DEFAULT_PORT' | translate }}</span>
        </ion-item>
      </app-row-group>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .info {
      display: flex;
      gap: var(--app-gap);
      margin: var(--app-pad) 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
      line-height: 1.4;
    }
    .info ion-icon {
      flex: none;
      font-size: 1.25rem;
    }
    .action {
      color: var(--app-accent);
      font-size: var(--app-text-l);
    }
  `,
})
export class ConnectionRows {
  /** Offers the settings for a device behind a forwarded port. */
  readonly canForward = input(true);

  protected readonly editor = inject(DeviceEditor);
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

  protected portLabel(which: 'INTERN' | 'EXTERN'): string {
    const texts = this.translate.instant('DEVICES.VIEW_ADD_EDIT.PORT');
    return `${texts.TITLE} [${texts[which]}]`;
  }
}
