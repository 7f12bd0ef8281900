import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** What the toolkit calls the parts that it draws into its inputs, in every language, and what they are called here. */
const NAMES = { reset: 'SHARED.BUTTONS.CLEAR', 'search text': 'SHARED.BUTTONS.SEARCH' };

/** Names the parts of an input in the user's language. */
@Directive({ selector: 'ion-input[clearInput], ion-searchbar' })
export class PartNames {
  constructor() {
    const input: HTMLElement = inject(ElementRef).nativeElement;
    const texts = inject(TranslateService);
    // The clear button comes after the input, and anew when that is enabled again.
    const drawn = new MutationObserver(() => {
      for (const [theirs, key] of Object.entries(NAMES))
        input.querySelector(`[aria-label="${theirs}"]`)?.setAttribute('aria-label', texts.instant(key));
    });
    drawn.observe(input, { childList: true, subtree: true });
    inject(DestroyRef).onDestroy(() => drawn.disconnect());
  }
}
