import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** The toolkit draws a clear button into its inputs, and calls it "reset" in every language. */
@Directive({ selector: 'ion-input[clearInput], ion-searchbar' })
export class ClearButtonName {
  constructor() {
    const input: HTMLElement = inject(ElementRef).nativeElement;
    const name = inject(TranslateService).instant('SHARED.BUTTONS.CLEAR');
    // It comes after the input, and anew when that is enabled again.
    const drawn = new MutationObserver(() =>
      input.querySelector('[aria-label=reset]')?.setAttribute('aria-label', name),
    );
    drawn.observe(input, { childList: true, subtree: true });
    inject(DestroyRef).onDestroy(() => drawn.disconnect());
  }
}
