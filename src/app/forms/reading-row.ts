import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import type { Verdict } from '@app/widgets/verdict';
import { asUnit, type Unit } from './unit';

const WORDS: Record<Verdict, string> = {
  good: 'SHARED.VERDICT.GOOD',
  low: 'SHARED.VERDICT.LOW',
  high: 'SHARED.VERDICT.HIGH',
  faulty: 'SHARED.VERDICT.FAULTY',
};

/**
 * The head of a details page: what the page is about on its gauge, and beside it whether that is well. It shows what the device
 * does, not what is being edited.
 */
@Component({
  selector: 'app-reading-row',
  imports: [TranslatePipe],
  template: `
    <ng-content />
    <div>
      <p class="verdict" [class]="verdict()">{{ words() | translate }}</p>
      @if (range(); as range) {
        <p>{{ 'SHARED.VERDICT.RANGE' | translate: range }}</p>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      /* Large letters leave no room beside the gauge. */
      flex-wrap: wrap;
      align-items: center;
      gap: var(--app-gap) 24px;
      padding: var(--app-pad);
    }
    div {
      flex: 1 1 8rem;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      color: var(--app-soft);
      font-size: var(--app-text-m);
      line-height: 1.35;
      text-wrap: balance;
    }
    .good,
    .low,
    .high,
    .faulty {
      margin-bottom: 4px;
      font-size: var(--app-text-l);
      font-weight: 600;
    }
    .good {
      color: var(--app-good);
    }
    .low,
    .high,
    .faulty {
      color: var(--app-alarm);
    }
  `,
})
export class ReadingRow {
  /** What the gauge shows, for as long as nobody can say whether it is well. */
  readonly label = input.required<string>();
  readonly verdict = input<Verdict>();
  /** How it is, where the feature has words of its own for that, as "Leak". */
  readonly state = input('');
  /** Between these it is well, in the shown unit. */
  readonly good = input<{ readonly from: number; readonly to: number }>();
  readonly unit = input<Unit, string | Unit>({ text: '' }, { transform: asUnit });

  private readonly numbers = inject(LocaleNumberPipe);
  protected readonly words = computed(() => {
    const verdict = this.verdict();
    return this.state() || (verdict ? WORDS[verdict] : this.label());
  });
  protected readonly range = computed(() => {
    const good = this.good();
    if (!good) return undefined;
    const { text, decimals } = this.unit();
    const [from, to] = [good.from, good.to].map((end) => this.numbers.transform(end, decimals));
    return { from, to: text ? `${to}\u00a0${text}` : to };
  });
}
