/*
 * Lists the entries of a period in groups by day and lets the list grow while its end is in sight.
 * `length` limits how many rows are made; the rows feed the days, and an observer on the end
 * element raises the limit, which makes the rows anew. The export takes the same series and period
 * but ignores the limit.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { OverlaysProvider } from '@app/services/overlays';
import type { Period } from '@core/model/logbook-readings';
import { FileSharing } from '@platform/file-sharing';
import { LogbookNoteStates } from '../category-types';
import { eventTexts } from '../event-texts';
import { type ListedEvent, type LogbookCategory, type LogbookEvent, typeOf } from '../logbook-model';
import { latestFirst, type LogbookSeries } from '../logbook-series';
import { isReminder } from '../reminders';
import { generateCSV } from './csv';

/** A little more than a phone shows. */
const PAGE = 12;

/** Entries and reminders by day, the latest first. Rows are made as far as people scroll. */
@Component({
  selector: 'event-list',
  imports: [IonButton, IonIcon, LocaleDateFormatPipe, TranslatePipe],
  templateUrl: './event-list.html',
  styleUrls: ['../logbook-row.css', './event-list.css'],
})
export class EventListComponent {
  readonly series = input.required<readonly LogbookSeries[]>();
  /** By the tank's wall clock. */
  readonly period = input.required<Period>();
  readonly edit = output<ListedEvent>();

  private readonly files = inject(FileSharing);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);
  private readonly texts = eventTexts();
  private readonly end = viewChild<ElementRef<HTMLElement>>('end');
  /**
   * The most rows that may be made at present; it grows by PAGE and isn't reset when series or
   * period change.
   */
  private readonly length = signal(PAGE);

  private readonly rows = computed(() => {
    const rows = [];
    for (const { series, index } of latestFirst(this.series(), this.period())) {
      // Stops before the next entry is turned into a row, so a long period costs no more than the
      // pages reached.
      if (rows.length === this.length()) break;
      rows.push(this.row(series.event(index), series.category));
    }
    return rows;
  });
  protected readonly days = computed(() => byDay(this.rows()));
  /**
   * A full list may have more behind it. With exactly 12 entries this is true at first; after the
   * next page 12 stands against 24, and it turns false.
   */
  protected readonly hasMore = computed(() => this.rows().length === this.length());

  constructor() {
    afterRenderEffect((cleaned) => {
      const end = this.end()?.nativeElement;
      if (!end || typeof IntersectionObserver === 'undefined') return;
      // Looks anew after each page: on a large screen the end may still be in sight.
      this.rows();
      // A new observer reports once on its own after `observe`, even if nothing has scrolled. That
      // is why making one for each page fills a large screen.
      const seen = new IntersectionObserver(([entry]) => {
        if (entry?.isIntersecting) this.length.update((length) => length + PAGE);
      });
      seen.observe(end);
      // Runs before the effect's next run and on destruction, so no two observers raise the length
      // for the same end.
      cleaned(() => seen.disconnect());
    });
  }

  protected async exportFile(): Promise<void> {
    const name = `myquarvDataExport_${dayjs().format('YYYY-MM-DD_HH-mm')}.csv`;
    try {
      // Inside the try, so that a failure in making the text is reported like one in sharing it.
      const content = generateCSV(this.series(), this.period());
      await this.files.share({ name, content, type: 'text/csv;charset=utf-8' });
    } catch {
      this.overlays.errorToast(this.translate.instant('GRAPH.DOWNLOAD_FAILED'));
    }
  }

  private row(event: LogbookEvent, category: LogbookCategory) {
    const type = typeOf(category);
    const isDue = isReminder(event);
    // An entry without a state counts as state 0. Types without a state component have none, and
    // states without an icon are dropped below.
    const state = type.EventComponents?.State && LogbookNoteStates[event.extendedPara.State ?? 0];
    return {
      event,
      category,
      isDue,
      icon: isDue ? 'alarm' : type.DefaultIcon,
      title: this.texts.getEventTitle(event, category),
      message: (isDue ? category : event).extendedPara.Comment,
      state: state && 'Icon' in state ? state : undefined,
    };
  }
}

/**
 * Compares each row only with the latest group, so rows must come sorted by time; otherwise a day
 * would appear twice. The day is cut from the text of the time, which keeps it by the tank's clock
 * whatever the time zone of the phone.
 */
function byDay<Row extends { readonly event: LogbookEvent }>(rows: readonly Row[]): { day: string; rows: Row[] }[] {
  const days: { day: string; rows: Row[] }[] = [];
  for (const row of rows) {
    const day = row.event.time_ISO8601.slice(0, 10);
    if (days.at(-1)?.day === day) days.at(-1)!.rows.push(row);
    else days.push({ day, rows: [row] });
  }
  return days;
}
