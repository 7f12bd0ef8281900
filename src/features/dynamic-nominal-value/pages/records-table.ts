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
import { timeText, WritePermissionRequired } from '@app/forms';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { UnscaleValue } from '@core/link/scale-value';
import type { DynamicNominalValueFileRecord } from '../file-records';

/** Rows are drawn and dropped in portions, so that few moments of a scroll have to do it. */
const PORTION = 5;
/** Those that fit on a tall screen, with a portion above and below. */
const DRAWN = 35;

/** The records of a plan, each a button that opens it. Of the thousands that a year can have, only those in view are drawn. */
@Component({
  selector: 'app-records-table',
  imports: [LocaleDateFormatPipe, LocaleNumberPipe, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="line names" aria-hidden="true">
      <span>{{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.DATE' | translate }}</span>
      <span>{{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.TIME' | translate }}</span>
      <span>{{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.THEAD.NOMINALVALUE' | translate }} ({{ unit().text }})</span>
    </div>
    <div #all class="all" [style.--count]="records().length">
      <div class="drawn" [style.--first]="first()">
        @for (record of drawn(); track record) {
          <button
            type="button"
            class="line"
            writePermissionRequired
            [disabled]="disabled()"
            (click)="edit.emit(record)"
          >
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
    .all {
      height: calc(var(--count) * var(--height));
    }
    .drawn {
      transform: translateY(calc(var(--first) * var(--height)));
    }
    .line {
      display: grid;
      grid-template-columns: 1.2fr 1fr 1fr;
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
      overflow: hidden;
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
        grid-template-columns: 1fr 1fr;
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
  readonly disabled = input(false);
  readonly edit = output<DynamicNominalValueFileRecord>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly all = viewChild.required<ElementRef<HTMLElement>>('all');
  private readonly left = inject(DestroyRef);
  private readonly scrolled = signal(0);
  /** A table that has become shorter ends with its last portion. */
  protected readonly first = computed(() => Math.max(0, Math.min(this.scrolled(), this.records().length - PORTION)));
  protected readonly drawn = computed(() => this.records().slice(this.first(), this.first() + DRAWN));

  protected readonly dateText = CONVERSIONS.date.read;
  protected readonly timeText = timeText;

  async ngAfterViewInit(): Promise<void> {
    const scroller = await this.host.closest('ion-content')?.getScrollElement();
    const follow = () => this.scrolled.set(this.firstInView(scroller!));
    scroller?.addEventListener('scroll', follow, { passive: true });
    this.left.onDestroy(() => scroller?.removeEventListener('scroll', follow));
  }

  protected valueOf({ NominalValue }: DynamicNominalValueFileRecord): number {
    return UnscaleValue(NominalValue, this.unit().decimals);
  }

  private firstInView(scroller: HTMLElement): number {
    const { top, height } = this.all().nativeElement.getBoundingClientRect();
    const above = scroller.getBoundingClientRect().top - top;
    const row = (above / height) * this.records().length || 0;
    return Math.max(0, Math.floor(row / PORTION - 1) * PORTION);
  }
}
