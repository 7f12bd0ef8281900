import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard as Plugin } from '@capacitor/keyboard';
import { fromEvent, map, NEVER, Observable } from 'rxjs';
import { onThisPlatform } from './on-this-platform';
import { platformCall } from './platform-error';

/** The keyboard on the screen. */
@Injectable({
  providedIn: 'root',
  useFactory: () =>
    onThisPlatform<Keyboard>(
      () => new NativeKeyboard(),
      () => new BrowserKeyboard(),
    ),
})
export abstract class Keyboard {
  /** How much of the screen it covers, in pixels, each time it comes or goes. */
  abstract readonly height: Observable<number>;
  abstract hide(): Promise<void>;
  /** The bar with "Done" above the keyboard, which only iOS has. */
  abstract showAccessoryBar(): Promise<void>;
}

class NativeKeyboard implements Keyboard {
  readonly height = new Observable<number>((listener) => {
    const handles = [
      Plugin.addListener('keyboardWillShow', ({ keyboardHeight }) => listener.next(keyboardHeight)),
      Plugin.addListener('keyboardWillHide', () => listener.next(0)),
    ];
    return () => handles.forEach((handle) => void handle.then(({ remove }) => remove()));
  });

  hide(): Promise<void> {
    return platformCall('hide keyboard', () => Plugin.hide());
  }

  async showAccessoryBar(): Promise<void> {
    if (Capacitor.getPlatform() !== 'ios') return;
    await platformCall('accessory bar', () => Plugin.setAccessoryBarVisible({ isVisible: true }));
  }
}

class BrowserKeyboard implements Keyboard {
  readonly height = visualViewport ? coveredBelow(visualViewport) : NEVER;

  async hide(): Promise<void> {
    (document.activeElement as HTMLElement | null)?.blur();
  }

  async showAccessoryBar(): Promise<void> {
    // A browser shows its own.
  }
}

const coveredBelow = (viewport: VisualViewport) =>
  fromEvent(viewport, 'resize').pipe(
    map(() => Math.max(0, Math.round(innerHeight - viewport.height * viewport.scale))),
  );
