import { Component, DestroyRef, effect, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonRange } from '@ionic/angular/ion-range';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslateService } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { Held } from '@app/feature/held';
import { WriteAccess, WritePermissionRequired } from '@app/forms';
import { SHOWN } from '@app/navigation/shown';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { getColorNameForChannel } from '@core/model/light-colors';
import { luminaireModel } from '@core/model/luminaires';
import { Subscription } from 'rxjs';
import { PwmOutputs } from '../pwm-outputs';

/** For the service: sets the raw outputs of a luminaire. Its texts are not translated. */
@Component({
  selector: 'app-debug-pwm',
  imports: [
    Held,
    IonButton,
    IonButtons,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonRange,
    IonToolbar,
    PageHeader,
    WritePermissionRequired,
  ],
  providers: [PwmOutputs],
  templateUrl: './debug-pwm.html',
  styleUrl: './debug-pwm.css',
})
export class DebugPwmPage {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly translate = inject(TranslateService);
  protected readonly access = inject(WriteAccess);
  protected readonly outputs = inject(PwmOutputs);
  protected readonly deviceName = luminaireModel(this.device)?.Name ?? '';
  protected readonly steps = [
    { percent: 5, text: '5%' },
    { percent: 0.5, text: '0,5%' },
    { percent: 0.1, text: '0,1%' },
  ];
  private service = Subscription.EMPTY;

  protected readonly darker = () => this.outputs.ramp(-1);
  protected readonly brighter = () => this.outputs.ramp(1);

  constructor() {
    const shown = inject(SHOWN);
    effect(() => (shown() ? this.begin() : this.service.unsubscribe()));
    inject(DestroyRef).onDestroy(() => this.service.unsubscribe());
  }

  /** The service mode also ends when the app is hidden or the link lost: then the next touch begins it anew. */
  protected begin(): void {
    if (this.service.closed && this.access.granted())
      this.service = this.tasks.holding(this.outputs.service).subscribe();
  }

  protected nameOf(index: number): string {
    const color = getColorNameForChannel(this.device, index);
    return `PWM ${index} ${color && this.translate.instant(color)}`.trim();
  }

  protected percent(value: number): string {
    return `${((value / this.outputs.range) * 100).toFixed(1)}%`;
  }

  protected type(index: number, input: HTMLInputElement): void {
    this.outputs.type(index, input.value);
    input.value = `${this.outputs.values()[index]}`;
  }
}
