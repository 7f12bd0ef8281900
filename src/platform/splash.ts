import { Injectable } from '@angular/core';

/** The cover over the app while it starts or restarts. The page is delivered with it (index.html). */
@Injectable({ providedIn: 'root' })
export class Splash {
  private readonly cover = document.getElementById('splash');

  show(): void {
    this.cover?.removeAttribute('hidden');
  }

  hide(): void {
    this.cover?.setAttribute('hidden', '');
  }
}
