import { Component, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { exhaustMap, timer } from 'rxjs';
import { NO_DEVICE_NEEDED, SettingsForm, TextRow } from '@app/forms';
import { askBeforeLeaving, Navigation } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { PageHeader } from '@app/widgets/page-header';
import { ConnectionRows } from './connection-rows';
import { DeviceEditor } from './device-editor';

/** How a device of the list is called and reached. */
@Component({
  selector: 'app-devices-add-edit',
  imports: [ConnectionRows, IonButton, PageHeader, SettingsForm, TextRow, TranslatePipe],
  providers: [DeviceEditor, NO_DEVICE_NEEDED],
  templateUrl: './devices-add-edit-page.html',
})
export class DevicesAddEditPage implements OnInit {
  readonly deviceIndex = input<number>();

  protected readonly editor = inject(DeviceEditor);
  private readonly navigation = inject(Navigation);
  private readonly alerts = inject(Alerts);
  private readonly logging = inject(LoggingProvider);
  private readonly translate = inject(TranslateService);

  constructor() {
    askBeforeLeaving(() => this.editor.changed());
    timer(500, 2000)
      .pipe(
        exhaustMap(() => this.editor.detect()),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnInit(): void {
    this.editor.open(this.deviceIndex());
  }

  protected save(): void {
    this.logging.log('userActions', 'devices-add-edit update device');
    this.editor.save();
    void this.navigation.back();
  }

  protected async showConfirm(): Promise<void> {
    const { TITLE, MESSAGE } = this.translate.instant('DEVICES.VIEW_ADD_EDIT.CONFIRM_REMOVE');
    if (!(await this.alerts.ask(TITLE, MESSAGE))) return;
    this.editor.remove();
    await this.navigation.back();
  }
}
