/** What has the focus. Of the toolkit's elements that is a part within them, and only that can get it again. */
export function focused(): HTMLElement | null {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element as HTMLElement | null;
}

/** Takes the focus away, and returns what gives it back to the same place. Nothing scrolls by that. */
export function takeFocus(): () => void {
  const element = focused();
  element?.blur();
  return () => element?.focus({ preventScroll: true });
}
