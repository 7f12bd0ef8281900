import { Injectable, inject } from '@angular/core';
import { AlertController } from '@ionic/angular';

/** The question asked before unsaved edits are dropped. */
@Injectable({ providedIn: 'root' })
export class DiscardQuestion {
  private readonly alerts = inject(AlertController);
  private shown?: Promise<HTMLIonAlertElement>;

  async ask(): Promise<boolean> {
    // Ionic would give the focus back too, but scrolls the page to it.
    const focused = document.activeElement as HTMLElement | null;
    focused?.blur();
    const alert = this.alerts.create({
      header: 'Discard changes?',
      message: 'You have unsaved changes. Do you want to leave the page and discard your changes?',
      backdropDismiss: false,
      buttons: [
        { text: 'No', role: 'no' },
        { text: 'Yes', role: 'yes' },
      ],
    });
    this.shown = alert.then((alert) => alert.present().then(() => alert));
    const { role } = await (await alert).onDidDismiss();
    this.shown = undefined;
    focused?.focus({ preventScroll: true });
    return role === 'yes';
  }

  /** Answers the open question with no; false when there is none. */
  async close(): Promise<boolean> {
    return (await (await this.shown)?.dismiss(undefined, 'no')) ?? false;
  }
}
