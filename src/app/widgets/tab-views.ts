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
  model,
  type Signal,
  signal,
  TemplateRef,
} from '@angular/core';
import { BLOCKED } from '@app/forms/rules';
import { SHOWN } from '@app/navigation/shown';
import { type Segment, SegmentBar } from './segment-bar';

/** The marks of a tab beyond those of its forms. */
export interface TabState extends Partial<Omit<Segment, 'value' | 'text'>> {
  /** What a tap does where there is nothing to show yet, as saying why. */
  instead?: () => Promise<unknown>;
}

/** What a form tells of itself. */
type Form = () => { dirty(): boolean; metadata(key: typeof BLOCKED): Signal<boolean | undefined> | undefined };

/** One tab, by the key of its name, and its content: `<ng-template tab="GRAPH.TITLE" [form]="editor.chart">`. */
@Directive({ selector: 'ng-template[tab]' })
export class Tab {
  readonly tab = input.required<string>();
  /** For whoever chooses it otherwise than by a tap, as a tour. */
  readonly name = input<string>();
  readonly icon = input<string>();
  /** Marks it while something in it isn't saved, or keeps all tabs from being saved. */
  readonly form = input<Form | readonly Form[]>([]);
  readonly state = input<TabState>({});
  readonly value = computed(() => this.name() ?? this.tab());
  readonly segment = computed((): Segment => {
    const forms = [this.form()].flat().map((form) => form());
    return {
      value: this.value(),
      text: this.tab(),
      icon: this.icon(),
      changed: forms.some((form) => form.dirty()),
      blocked: forms.some((form) => form.metadata(BLOCKED)?.()),
      ...this.state(),
    };
  });
  readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly views = inject(TabViews);
  private readonly page = inject(SHOWN);
  private readonly shown: Signal<boolean> = computed(() => this.page() && this.views.shown() === this);
  /** Tells what the tab holds whether it is to be seen. */
  readonly injector = Injector.create({
    providers: [{ provide: SHOWN, useValue: this.shown }],
    parent: inject(Injector),
  });
}

/**
 * The tabs of a page, whose names stand in an `app-tab-bar`. Each is built when it is first chosen and then kept, with what
 * was typed in it and how far it was scrolled.
 */
@Component({
  selector: 'app-tab-views',
  imports: [NgTemplateOutlet],
  template: `
    @for (tab of tabs(); track tab) {
      @if (opened().includes(tab)) {
        <div [class.shown]="tab === shown()">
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
  /** Until one is chosen it is the first. */
  readonly chosen = model('');
  readonly tabs = contentChildren(Tab);
  readonly shown = computed(() => this.named(this.chosen()) ?? this.tabs()[0]);
  protected readonly opened = linkedSignal<Tab | undefined, (Tab | undefined)[]>({
    source: this.shown,
    computation: (tab, before) => [...new Set([...(before?.value ?? []), tab])],
  });

  named(name: string): Tab | undefined {
    return this.tabs().find((tab) => tab.value() === name);
  }
}

/** The names of the tabs, in the header of their page: `<app-tab-bar [of]="views" />`. A single one needs none. */
@Component({
  selector: 'app-tab-bar',
  imports: [SegmentBar],
  template: ` <app-segment-bar [segments]="segments()" [chosen]="chosen()" (chosenChange)="choose($event)" /> `,
  styles: ':host { display: contents; }',
})
export class TabBar {
  readonly of = input.required<TabViews>();
  /** One that does something instead is marked as chosen meanwhile. */
  private readonly acting = signal('');
  protected readonly chosen = computed(() => this.acting() || (this.of().shown()?.value() ?? ''));
  protected readonly segments = computed(() => {
    const tabs = this.of().tabs();
    return tabs.length > 1 ? tabs.map((tab) => tab.segment()) : [];
  });

  protected async choose(name: string): Promise<void> {
    const instead = this.of().named(name)?.state().instead;
    if (!instead) return this.of().chosen.set(name);
    this.acting.set(name);
    await instead();
    this.acting.set('');
  }
}
