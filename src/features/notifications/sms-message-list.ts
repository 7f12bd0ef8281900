import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Resource } from '@app/feature/bound-rows';
import type { SavedAlong } from '@app/feature/device-record-editor';
import { DeviceTasks } from '@app/feature/device-tasks';
import { DEVICE } from '@app/services/current-device';
import { NotReadError } from '@core/link/errors';
import { catchError, concat, EMPTY, type Observable, startWith, switchMap, tap, toArray } from 'rxjs';
import { isEqual } from './notification-places';
import { isFree, SMS_MODULE_DEFS, type SMSModuleMessagePara } from './sms-model';
import { smsMessagesOf } from './sms.provider';

type Places = ReadonlyMap<number, SMSModuleMessagePara>;

const added = (places: Places, messages: readonly SMSModuleMessagePara[]): Places =>
  new Map([...places, ...messages.map((message) => [message.resourceIndex, message] as const)]);

/** Of a place that the module refuses to tell the page says that it is missing. */
function passOver(error: unknown): Observable<never> {
  if (error instanceof NotReadError) return EMPTY;
  throw error;
}

/**
 * The messages of an SMS module and what people change in them. A full module takes three minutes to tell all of them: they
 * arrive one by one, and after a save only those are read again that it has touched.
 */
export class SmsMessageList implements SavedAlong {
  private readonly resources = smsMessagesOf(inject(DEVICE));
  private readonly tasks = inject(DeviceTasks);
  private readonly ended = inject(DestroyRef);
  /** As the module has told them, in the order of their places. */
  private readonly told = signal<Places>(new Map());
  private readonly edits = signal<Places>(new Map());
  private readonly wanted = computed(() => [...added(this.told(), [...this.edits().values()]).values()]);

  readonly messages = computed(() => this.wanted().filter((message) => !isFree(message)));
  readonly free = computed(() => this.wanted().find(isFree));
  readonly changed = computed(() => this.edits().size > 0);
  /** The first reading goes on. */
  readonly isReading = signal(true);
  readonly isWhole = computed(() => this.told().size === SMS_MODULE_DEFS.SMSCOUNT);
  /** The places of the latest save: another phone may have taken one, so that its message has got another. */
  private touched: Places = new Map();

  open(): void {
    this.resources
      .installed()
      .pipe(switchMap((places) => this.read(places)))
      .subscribe({ complete: () => this.isReading.set(false) });
  }

  private read(places: readonly Resource[]): Observable<unknown> {
    return concat(...places.map((place) => this.resources.read(place).pipe(catchError(passOver)))).pipe(
      tap((message) => this.told.update((told) => added(told, [message]))),
      // Nothing covers the page meanwhile.
      startWith(undefined),
      this.tasks.reading(),
      takeUntilDestroyed(this.ended),
    );
  }

  /** Takes over what its place is to hold. */
  put(message: SMSModuleMessagePara): void {
    const { resourceIndex } = message;
    const others = new Map(this.edits());
    others.delete(resourceIndex);
    this.edits.set(isEqual(message, this.told().get(resourceIndex)!) ? others : added(others, [message]));
  }

  save(): Observable<unknown> {
    return this.resources.save([...this.told().values()], this.wanted()).pipe(
      toArray(),
      tap((saved) => {
        this.touched = added(this.edits(), saved);
        this.told.update((told) => added(told, saved));
        this.edits.set(new Map());
      }),
    );
  }

  saved(): void {
    // The first reading goes on beside it.
    this.read([...this.touched.values()]).subscribe();
  }
}
