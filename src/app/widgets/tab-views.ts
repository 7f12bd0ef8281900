import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  contentChildren,
  Directive,
  inject,
  Injector,
  input,
  linkedSignal,
  TemplateRef,
} from '@angular/core';
import { SHOWN } from '@app/navigation/shown';

/** The content of one tab: `<ng-template tab="settings">`. */
@Directive({ selector: 'ng-template[tab]' })
export class Tab {
  readonly tab = input.required<string>();
  readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly views = inject(TabViews);
  private readonly page = inject(SHOWN);
  private readonly shown = computed(() => this.page() && this.views.chosen() === this.tab());
  /** Tells what the tab holds whether it is to be seen. */
  readonly injector = Injector.create({
    providers: [{ provide: SHOWN, useValue: this.shown }],
    parent: inject(Injector),
  });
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
        <div [class.shown]="tab.tab() === chosen()">
          <ng-container [ngTemplateOutlet]="tab.template" [ngTemplateOutletInjector]="tab.injector" />
        </div>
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
