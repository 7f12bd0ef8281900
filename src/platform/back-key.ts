import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Platform } from '@ionic/angular/platform';

/** The back key of a phone or browser. */
@Injectable({ providedIn: 'root' })
export class BackKey {
  private actions: (() => void)[] = [];

  constructor() {
    // Above all of Ionic's own handlers. No promise is returned: Ionic would drop further presses until it ends.
    inject(Platform).backButton.subscribeWithPriority(1000, () => this.pressed());
    if (!Capacitor.isNativePlatform()) this.catchBrowserBack();
  }

  /** The newest action gets every press, until it is removed by the function returned. */
  register(action: () => void): () => void {
    const registered = () => action();
    this.actions.push(registered);
    return () => {
      this.actions = this.actions.filter((other) => other !== registered);
    };
  }

  private pressed(): void {
    this.actions.at(-1)?.();
  }

  /** The browser's back key does what the phone's does: one history entry is kept in reserve to catch it. */
  private catchBrowserBack(): void {
    if (history.state !== 'app') history.pushState('app', '');
    addEventListener('popstate', () => {
      history.pushState('app', '');
      this.pressed();
    });
  }
}
