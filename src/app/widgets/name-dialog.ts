import { afterRenderEffect, ElementRef, inject } from '@angular/core';

/** Names the modal around a component for screen readers. Ionic takes a name only before the modal has its content. */
export function nameDialog(name: () => string): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  afterRenderEffect(() => {
    const dialog = host.closest('ion-modal')?.shadowRoot?.querySelector('[role=dialog]');
    dialog?.setAttribute('aria-label', name());
  });
}
