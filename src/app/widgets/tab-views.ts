import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChildren, Directive, inject, input, linkedSignal, TemplateRef } from '@angular/core';

/** The content of one tab: `<ng-template tab="settings">`. */
@Directive({ selector: 'ng-template[tab]' })
export class Tab {
  readonly tab = input.required<string>();
  readonly template = inject<TemplateRef<unknown>>(TemplateRef);
}

/**
 * The tabs below a segment bar. Each is built when it is first chosen and then kept, with what was typed in it and how
 * far it was scrolled.
 */
@Component({
  selector: 'app-tab-views',
  imports: [NgTemplateOutlet],
  template: `
    @for (tab of tabs(); track tab) {
      @if (opened().includes(tab.tab())) {
        <div [class.shown]="tab.tab() === chosen()"><ng-container [ngTemplateOutlet]="tab.template" /></div>
      }
    }
  `,
  styles: `
    :host,
    .shown {
      display: contents;
    }
    div:not(.shown) {
      display: none;
    }
  `,
})
export class TabViews {
  readonly chosen = input.required<string>();
  protected readonly tabs = contentChildren(Tab);
  protected readonly opened = linkedSignal<string, string[]>({
    source: this.chosen,
    computation: (tab, before) => [...new Set([...(before?.value ?? []), tab])],
  });
}
