import { Injectable, type Signal, signal } from '@angular/core';

/** A button that every page's header offers: the key of its name, and what a tap does. */
export interface HeaderTool {
  readonly name: string;
  /** Handed the page's own address in the knowledge base, if it has one. */
  readonly open: (knowledgeBase?: string) => void;
}

export interface Bell extends HeaderTool {
  readonly count: Signal<number>;
  readonly state: Signal<'danger' | 'warning' | 'info'>;
}

/** What every page's header offers beside its own buttons. The app's shell fills it; what is not set is not shown. */
@Injectable({ providedIn: 'root' })
export class HeaderTools {
  readonly bell = signal<Bell | undefined>(undefined);
  /** The menu behind the three dots. */
  readonly more = signal<HeaderTool | undefined>(undefined);
}
