import { afterNextRender, Directive, inject, Injector, output } from '@angular/core';

/** The keyboard's submit key in any row of a form, heard once the form has seen what was typed right before it. */
@Directive({ selector: 'form[entered]', host: { novalidate: '', '(submit)': 'submit($event)' } })
export class Entered {
  readonly entered = output();
  private readonly injector = inject(Injector);

  protected submit(event: Event): void {
    event.preventDefault();
    afterNextRender(() => this.entered.emit(), { injector: this.injector });
  }
}
