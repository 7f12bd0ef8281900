import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, type Observable } from 'rxjs';
import { PushNotificationsProvider } from '@app/cloud/push/push-notifications.provider';
import { DeviceConnection } from '@app/devices/device-connection';
import { DevicePicture } from '@app/devices/device-picture';
import { RowGroup } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { stayOpen } from '@app/navigation/open-modal';
import { SlidesProvider } from '@app/wizard/slides.provider';
import { Slide, WizardFrame } from '@app/wizard/wizard-frame';
import { familyOfModel } from '@core/model/family-of-model';
import { type ManagedDevice, mayChange } from '@core/model/managed-device';
import { PushEventsModal } from '../pages';
import type { NotificationsPagePara } from '../push-event-model';
import { writeEvents } from './write-events';

/** The cloud sends messages of so many devices. */
const MOST_DEVICES = 10;

enum Step {
  DEVICES,
  EVENTS,
  APPLY,
}

interface Choice {
  readonly device: ManagedDevice;
  readonly checked: boolean;
  /** None, as long as the device keeps those that it has. */
  readonly events?: NotificationsPagePara;
}

/** Asks which devices send messages to this phone, and of which events. Closes with true once messages are on. */
@Component({
  selector: 'app-push-notifications-wizard',
  imports: [
    DevicePicture,
    IonButton,
    IonCheckbox,
    IonIcon,
    IonItem,
    IonSpinner,
    RowGroup,
    Slide,
    TranslatePipe,
    WizardFrame,
  ],
  templateUrl: './push-notifications-wizard.html',
  styleUrl: './push-notifications-wizard.css',
})
export class PushNotificationsWizardPage {
  declare readonly result?: true;
  readonly quarvDeviceConnections = input<readonly ManagedDevice[]>([]);

  private readonly push = inject(PushNotificationsProvider);
  private readonly connection = inject(DeviceConnection);
  private readonly modals = inject(Modals);

  protected readonly Step = Step;
  protected readonly choices = linkedSignal(() =>
    this.quarvDeviceConnections().map((device): Choice => ({ device, checked: false })),
  );
  protected readonly chosen = computed(() => this.choices().filter(({ checked }) => checked));
  protected readonly isFull = computed(() => this.chosen().length >= MOST_DEVICES);
  /** Unset as long as it isn't known. */
  protected readonly isOn = signal<boolean | undefined>(undefined);
  protected readonly notSaved = signal<readonly string[]>([]);

  protected readonly slides: SlidesProvider<Step> = new SlidesProvider<Step>([
    {
      ID: Step.DEVICES,
      NextStepID: Step.EVENTS,
      offersNext: () => this.choices().length > 0,
      isValid: () => this.chosen().length > 0,
    },
    { ID: Step.EVENTS, NextStepID: Step.APPLY },
    {
      ID: Step.APPLY,
      canGoBack: () => false,
      nextText: () => 'SHARED.BUTTONS.DONE',
      isValid: () => this.isOn() !== undefined,
      onEnter: () => void this.apply(),
      onNext: () => this.close(),
    },
  ]);

  constructor() {
    stayOpen({ while: () => this.slides.currentStep().ID === Step.APPLY });
  }

  protected tick(choice: Choice, checked: boolean): void {
    this.change(choice, { checked });
  }

  /** The events lie in the device, and so are no matter of those who may only read it. */
  protected readonly hasSettings = mayChange;

  protected async editSettings(choice: Choice): Promise<void> {
    const { DeviceModel, Firmwareversion: firmwareVersion } = choice.device;
    const device = { family: familyOfModel(DeviceModel)!, firmwareVersion };
    const events = await this.modals.open(PushEventsModal, { device, chosen: choice.events });
    if (events) this.change(choice, { events });
  }

  private change({ device }: Choice, changes: Partial<Choice>): void {
    this.choices.update((choices) => choices.map((one) => (one.device === device ? { ...one, ...changes } : one)));
  }

  private async apply(): Promise<void> {
    for (const { device, checked } of this.choices()) this.push.choose(device.ID!, checked);
    const isOn = await this.push.enable();
    if (isOn) await Promise.all(this.chosen().map((choice) => this.write(choice)));
    this.isOn.set(isOn);
  }

  private async write({ device, events }: Choice): Promise<void> {
    const isSaved = !events || (await writeEvents(this.connection, device, events));
    if (!isSaved) this.notSaved.update((names) => [...names, device.DisplayName ?? '']);
  }

  private close(): Observable<never> {
    void this.modals.close(this.isOn() || undefined);
    return EMPTY;
  }
}
