import { computed, Directive, inject, input } from '@angular/core';
import { translate } from '@ngx-translate/core';
import { TextLinks } from '@app/navigation/text-links';

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };
const escapeMarkup = (text: string): string => text.replace(/[&<>"']/g, (sign) => entities[sign]!);

/**
 * A text that holds markup and links: `<p markup="KEY" [values]="{ name: device.name }"></p>`. What is inserted stays
 * text, whoever wrote it.
 */
@Directive({ selector: '[markup]', host: { '[innerHTML]': 'text()', '(click)': 'follow($event)' } })
export class MarkupText {
  /** The text's key. */
  readonly markup = input.required<string>();
  readonly values = input<Readonly<Record<string, string | number>>>({});

  private readonly links = inject(TextLinks);
  private readonly escaped = computed(() =>
    Object.fromEntries(Object.entries(this.values()).map(([name, value]) => [name, escapeMarkup(`${value}`)])),
  );
  protected readonly text = translate(this.markup, this.escaped);

  protected follow(tap: Event): void {
    const link = (tap.target as Element).closest('a')?.getAttribute('href');
    if (!link) return;
    tap.preventDefault();
    void this.links.open(link);
  }
}
