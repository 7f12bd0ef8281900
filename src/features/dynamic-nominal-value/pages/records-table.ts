import {
  type AfterViewInit,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CONVERSIONS } from '@app/feature/conversions';
import { timeText, WriteAccess } from '@app/forms';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { unscaleValue } from '@core/link/scale-value';
import type { DynamicNominalValueFileRecord } from '../file-records';

/** Drawn above and below those in view, so that a finger finds them there. */
const SPARE = 3;

/** The records of a plan, each a button that opens it. Of the thousands that a year can have, only those in view are drawn. */
@Component({
  selector: 'app-records-table',
  imports: [LocaleDateFormatPipe, LocaleNumberPipe, TranslatePipe],
  template: `
    <div class="line names" aria-hidden="true">
      <span>{{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.DATE' | translate }}</span>
      <span>{{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.TIME' | translate }}</span>
      <span>{{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.NOMINALVALUE' | translate }} ({{ unit().text }})</span>
    </div>
    <div #all class="all" [style.--count]="records().length">
      <div [style.transform]="'translateY(calc(' + first() + ' * var(--height)))'">
        @for (record of drawn(); track record) {
          <button type="button" class="line" [disabled]="!access.granted()" (click)="edit.emit(record)">
            <span class="figure">{{ dateText(record.DateValue) | localeDateFormat: 'L' }}</span>
            <span class="figure">{{ timeText(record.TimeValue) | localeDateFormat: 'LT' }}</span>
            <span class="figure">{{ valueOf(record) | localeNumber: unit().decimals }}</span>
          </button>
        }
      </div>
    </div>
  `,
  styles: `
    :host {
      --height: calc(var(--app-row-height) + 1px);
      display: block;
    }
    /* Here and in each row: what changes in it concerns nothing around it, so that scrolling stays light. */
    .all {
      contain: strict;
      height: calc(var(--count) * var(--height));
    }
    .line {
      display: grid;
      grid-template-columns: minmax(0, 1.2fr) minmax(0, 1fr) minmax(0, 1fr);
      align-content: center;
      align-items: center;
      gap: 0 var(--app-gap);
      width: 100%;
      padding: 0 var(--app-pad);
      color: inherit;
      text-align: start;
    }
    .line > :last-child {
      text-align: end;
    }
    .names {
      padding-block: var(--app-gap);
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
    button {
      contain: strict;
      height: var(--height);
      border-top: 1px solid var(--app-line);
      background: none;
      font-size: var(--app-text-l);
      white-space: nowrap;
    }
    button:active {
      background: var(--app-inset);
    }
    /* With large letters the date stands above the rest. */
    @container (width < 18rem) {
      :host {
        --height: calc(2 * var(--app-row-height));
      }
      .line {
        grid-template-columns: minmax(0, 1fr) minmax(0, 1fr);
      }
      .line > :first-child {
        grid-column: 1 / -1;
      }
    }
  `,
})
export class RecordsTable implements AfterViewInit {
  readonly records = input.required<readonly DynamicNominalValueFileRecord[]>();
  readonly unit = input.required<{ text: string; decimals: number }>();
  readonly edit = output<DynamicNominalValueFileRecord>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly all = viewChild.required<ElementRef<HTMLElement>>('all');
  private readonly left = inject(DestroyRef);
  /** How many rows lie above the screen, and how many fit on it. */
  private readonly above = signal(0);
  private readonly fitting = signal(0);
  /** A table that has become shorter still ends with some. */
  protected readonly first = computed(() => Math.max(0, Math.min(this.above(), this.records().length) - SPARE));
  protected readonly drawn = computed(() =>
    this.records().slice(this.first(), this.first() + this.fitting() + 2 * SPARE),
  );
  protected readonly access = inject(WriteAccess);

  protected readonly dateText = CONVERSIONS.date.read;
  protected readonly timeText = timeText;

  async ngAfterViewInit(): Promise<void> {
    const scroller = await this.host.closest('ion-content')?.getScrollElement();
    if (!scroller) return;
    const follow = () => this.follow(scroller);
    const resized = new ResizeObserver(follow);
    resized.observe(this.host);
    scroller.addEventListener('scroll', follow, { passive: true });
    this.left.onDestroy(() => {
      resized.disconnect();
      scroller.removeEventListener('scroll', follow);
    });
  }

  protected valueOf({ NominalValue }: DynamicNominalValueFileRecord): number {
    return unscaleValue(NominalValue, this.unit().decimals);
  }

  private follow(scroller: HTMLElement): void {
    const { top, height } = this.all().nativeElement.getBoundingClientRect();
    const rowHeight = height / this.records().length;
    this.above.set(Math.floor((scroller.getBoundingClientRect().top - top) / rowHeight) || 0);
    this.fitting.set(Math.ceil(scroller.clientHeight / rowHeight) || 0);
  }
}
