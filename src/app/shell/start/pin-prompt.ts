import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable, defer, map, of, retry, switchMap, throwError } from 'rxjs';
import { ERROR_DEVICE } from '@app/devices/selected-device';
import { Alerts } from '@app/services/alerts';
import { Keyboard } from '@platform/keyboard';

/** Of a device that asks for none. */
export const NO_PIN = '0000';

class WrongPin extends Error {}

/** Asks for the PIN of a device. */
@Injectable({ providedIn: 'root' })
export class PinPrompt {
  private readonly alerts = inject(Alerts);
  private readonly keyboard = inject(Keyboard);
  private readonly translate = inject(TranslateService);

  /** Ends when the PIN was entered, however often that takes; fails when the user cancels. */
  checkPIN(pin: string): Observable<true> {
    let isWrong = false;
    return defer(() => this.keyboard.hide().catch(() => undefined)).pipe(
      switchMap(() => this.ask(isWrong)),
      map((entered) => {
        isWrong = entered !== pin;
        if (isWrong) throw new WrongPin();
        return true as const;
      }),
      retry({ delay: (error) => (error instanceof WrongPin ? of(true) : throwError(() => error)) }),
    );
  }

  /** The prompt closes when nobody waits for its answer any more. */
  private ask(again: boolean): Observable<string | undefined> {
    return new Observable((subscriber) => {
      const placeholder = this.translate.instant('APP.PROMPT_CHECK_PIN.PLACEHOLDER');
      const prompt = this.alerts.open({
        text: `APP.PROMPT_CHECK_PIN.${again ? 'WRONG' : 'MESSAGE'}`,
        cssClass: 'pinPrompt',
        inputs: [{ name: 'typed', type: 'password', placeholder, attributes: { inputmode: 'numeric' } }],
        buttons: [
          { text: this.translate.instant('SHARED.BUTTONS.CANCEL'), role: 'cancel' },
          { text: this.translate.instant('SHARED.BUTTONS.OK'), role: 'ok' },
        ],
      });
      void prompt.answer.then(({ role, typed }) => {
        if (role !== 'ok') return subscriber.error(ERROR_DEVICE.NO_DEVICE_SELECTED);
        subscriber.next(typed);
        subscriber.complete();
      });
      return () => void prompt.close('cancel');
    });
  }
}
