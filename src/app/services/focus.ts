/** What has the focus. Of the toolkit's elements that is a part within them, and only that can get it again. */
export function focused(): HTMLElement | null {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element as HTMLElement | null;
}

/** Of the page or modal in front. */
export function shownHeading(): HTMLElement | undefined {
  const headings = [...document.querySelectorAll<HTMLElement>('ion-header h1')];
  return headings.findLast(({ offsetHeight }) => offsetHeight);
}

/** Where screen readers and keys go on when no control is the right one. */
export function focusHeading(heading: HTMLElement | null | undefined): void {
  heading?.setAttribute('tabindex', '-1');
  heading?.focus({ preventScroll: true });
}

/** What has not got back the focus yet. */
let taken: HTMLElement | null = null;

/** Takes the focus away, and returns what gives it back to the same place. Nothing scrolls by that. */
export function takeFocus(): () => void {
  const now = focused();
  // While people had to wait it was taken already, and the alert on what has failed may open before it is back.
  const element = now === document.body ? (taken ?? now) : now;
  taken = element;
  element?.blur();
  return () => {
    taken = null;
    element?.focus({ preventScroll: true });
    // What was pressed may be disabled by then, as "Save" is after a save.
    if (element !== document.body && document.activeElement === document.body) focusHeading(shownHeading());
  };
}

/**
 * Marks the document while keys lead through it. Browsers draw a ring also after a touch, where a script gives the focus, and on a
 * phone whoever has typed a text would see one.
 */
export function markUseOfKeys(): void {
  const { classList } = document.documentElement;
  const isLeading = ({ key }: KeyboardEvent) => /^(Tab|Arrow)/.test(key);
  document.addEventListener('keydown', (event) => isLeading(event) && classList.add('keys'), { capture: true });
  document.addEventListener('pointerdown', () => classList.remove('keys'), { capture: true });
}
