import { inject, signal } from '@angular/core';

/** When a modal stays although its user wants to close it. */
export interface StayRules {
  /** Nothing but the modal itself closes it while this holds; it has no cross then. */
  readonly while?: () => boolean;
  /** Answers whether its cross and the back key may close it, once they are pressed. */
  readonly ask?: () => Promise<boolean>;
  /** A tap beside it and a swipe close it too, as they do other modals. */
  readonly lightly?: boolean;
}

/** The ways in which people close a modal, in the toolkit's words. Without one of these the app closes it, and may always. */
const ACCIDENTS = ['backdrop', 'gesture'];
const WAYS = ['cross', 'key', ...ACCIDENTS];

/** One modal, from its opening until it is closed. */
export class OpenModal {
  rules: StayRules = { lightly: true };
  /** It has come to rest on screen. */
  readonly hasArrived = signal(false);
  /** Once something was typed: asks whether it may be dropped, unless the rules ask or people press the cross. */
  drop?: () => Promise<boolean>;
  private isAsking = false;

  get isShut(): boolean {
    return this.rules.while?.() ?? false;
  }

  /**
   * A question gets "no" for now, and closes the modal itself once it is answered: the toolkit would let nothing else close the
   * modal until then.
   */
  mayClose(way: string | undefined, close: () => void): boolean {
    if (!way || !WAYS.includes(way)) return true;
    if (this.isAsking || this.isShut || (ACCIDENTS.includes(way) && !this.rules.lightly)) return false;
    const ask = this.rules.ask ?? (way === 'cross' ? undefined : this.drop);
    if (!ask) return true;
    this.isAsking = true;
    void ask()
      .then((mayClose) => mayClose && close())
      .finally(() => (this.isAsking = false));
    return false;
  }
}

/**
 * In the constructor of a modal's screen: a tap beside it and a swipe no longer close it, since they happen by accident. Its
 * cross and the back key do, unless the rules say otherwise.
 */
export function stayOpen(rules: StayRules = {}): void {
  inject(OpenModal).rules = rules;
}
