import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { WriteAccess } from './write-access';

/**
 * For a button or toggle that writes to the device by itself: `<ion-button writePermissionRequired>`. It is off while
 * the device takes no settings, and while its own condition `disabled` holds.
 */
@Directive({ selector: '[writePermissionRequired]' })
export class WritePermissionRequired {
  readonly disabled = input(false);

  constructor() {
    const host = inject<ElementRef<HTMLElement & { disabled: boolean }>>(ElementRef).nativeElement;
    const access = inject(WriteAccess);
    effect(() => (host.disabled = this.disabled() || !access.granted()));
  }
}
