import type { Page } from '@playwright/test';

/** Texts of which something around them hides a part. Names in gauges are left out: these are shortened on purpose. */
export function cutTexts(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const cut = new Set<string>();

    /** What an element lies in on the screen, also through slots and shadow roots. */
    const around = (node: Node): Element | null =>
      (node instanceof Element ? node.assignedSlot : null) ??
      node.parentElement ??
      (node.getRootNode() instanceof ShadowRoot ? (node.getRootNode() as ShadowRoot).host : null);

    const isSeen = (element: Element) =>
      getComputedStyle(element).display === 'contents' ||
      element.checkVisibility({ opacityProperty: true, visibilityProperty: true, contentVisibilityAuto: true });

    /** Each direction by itself: what scrolls in one of them hides nothing in it. */
    const isCut = (text: DOMRect, line: number, first: Element | null): boolean => {
      let [across, down] = [true, true];
      for (let element = first; element; element = around(element)) {
        const { overflowX, overflowY, clipPath } = getComputedStyle(element);
        // Only for those who hear the screen.
        if (clipPath.startsWith('inset')) return false;
        const box = element.getBoundingClientRect();
        if (across && overflowX !== 'visible') {
          if (/auto|scroll/.test(overflowX)) across = false;
          else if (text.right > box.right + 1 || text.left < box.left - 1) return true;
        }
        // The box of a letter is higher than what is drawn of it.
        if (down && overflowY !== 'visible') {
          if (/auto|scroll/.test(overflowY)) down = false;
          else if (text.bottom > box.bottom + line / 4 || text.top < box.top - line / 4) return true;
        }
      }
      return across && (text.right > innerWidth + 1 || text.left < -1);
    };

    const lookAt = (node: Node): number => {
      if (node instanceof Text) {
        const range = document.createRange();
        range.selectNodeContents(node);
        const [line] = range.getClientRects();
        if (line && isCut(range.getBoundingClientRect(), line.height, around(node))) cut.add(node.data.trim());
      } else if (node instanceof Element) {
        if (!isSeen(node) || node.matches('style, arc-gauge .label')) return NodeFilter.FILTER_REJECT;
        if (node instanceof HTMLInputElement && node.scrollWidth > node.clientWidth + 1) cut.add(node.value);
        if (node.shadowRoot) lookInto(node.shadowRoot);
      }
      return NodeFilter.FILTER_SKIP;
    };

    /** Some of the toolkit's elements hide what they have drawn from `childNodes`. */
    const lookInto = (root: Node) => document.createTreeWalker(root, NodeFilter.SHOW_ALL, lookAt).nextNode();
    lookInto(document.body);
    return [...cut].filter(Boolean);
  });
}
