import { Injectable } from '@angular/core';

/** What is seen as long as there is no page. It is delivered with the app (index.html), and lies behind it: questions are seen. */
@Injectable({ providedIn: 'root' })
export class Splash {
  private readonly element = document.getElementById('splash');

  show(): void {
    this.element?.removeAttribute('hidden');
  }

  hide(): void {
    this.element?.setAttribute('hidden', '');
  }

  /** Shows it in place of the app. */
  cover(): void {
    this.show();
    if (this.element) document.body.append(this.element);
  }
}
