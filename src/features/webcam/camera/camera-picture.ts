import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  catchError,
  defer,
  EMPTY,
  filter,
  finalize,
  fromEvent,
  map,
  NEVER,
  type Observable,
  of,
  repeat,
  retry,
  skip,
  switchMap,
  take,
  takeUntil,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { Modals } from '@app/navigation/modals';
import { OpenModal } from '@app/navigation/open-modal';
import { SHOWN } from '@app/navigation/shown';
import { type Webcam, WebcamMediaType as Type } from '@core/model/webcam';
import { type CameraElement, CameraPictures } from './camera-pictures';
import { CameraError, PATIENCE } from './camera-requests';

/** Milliseconds until a camera that has failed, or has ended its stream, is asked again. */
const AGAIN = 2000;

/**
 * What a camera shows. It is asked only while somebody can see that, for one thing at a time, and what it shows stays until
 * there is something newer.
 */
@Component({
  selector: 'app-camera-picture',
  imports: [IonSpinner, TranslatePipe],
  template: `
    <div #place></div>
    @if (trouble(); as text) {
      <p>{{ text | translate }}</p>
    } @else if (isKnown() && !shown()) {
      <ion-spinner [attr.aria-label]="'APP.LOADING_MESSAGE' | translate" />
    }
  `,
  encapsulation: ViewEncapsulation.None,
  styles: `
    app-camera-picture {
      display: grid;
      overflow: hidden;
      aspect-ratio: 16 / 9;
      background: var(--app-inset);
    }
    app-camera-picture > * {
      grid-area: 1 / 1;
      place-self: center;
      margin: 0;
    }
    app-camera-picture > div {
      width: 100%;
      height: 100%;
      min-height: 0;
    }
    app-camera-picture :is(img, video) {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: var(--fit, contain);
    }
    app-camera-picture > p {
      max-width: 90%;
      padding: 4px 12px;
      border-radius: var(--app-radius-s);
      background: var(--app-inset);
      color: var(--app-soft);
      font-size: var(--app-text-m);
      text-align: center;
      text-wrap: balance;
    }
  `,
})
export class CameraPicture {
  readonly camera = input.required<Webcam>();
  /** A picture is not renewed, and a video rests. */
  readonly paused = input(false, { transform: booleanAttribute });
  /** A video has the buttons of its platform. */
  readonly controls = input(false, { transform: booleanAttribute });
  /** A video has come to its end. */
  readonly finished = output();

  private readonly pictures = inject(CameraPictures);
  private readonly translate = inject(TranslateService);
  private readonly place = viewChild.required<ElementRef<HTMLElement>>('place');
  protected readonly shown = signal<CameraElement | undefined>(undefined);
  /** The key of what is told in place of a picture, or above one that is old by now. */
  protected readonly trouble = signal<string | undefined>(undefined);
  private late?: ReturnType<typeof setTimeout>;

  /** Another name or another command needs no other picture. */
  private readonly source = computed(() => this.camera(), { equal: showsTheSame });
  protected readonly isKnown = computed(() => this.pictures.knows(this.source()));
  private readonly isSeen = this.watchScreen();

  constructor() {
    const isSeen$ = toObservable(this.isSeen);
    const isPaused$ = toObservable(this.paused);
    toObservable(this.source)
      .pipe(
        tap(() => this.show(undefined)),
        switchMap((camera) =>
          isSeen$.pipe(switchMap((isSeen) => (isSeen && this.isKnown() ? this.follow(camera, isPaused$) : EMPTY))),
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
    effect(() => {
      const video = this.shown();
      if (!(video instanceof HTMLVideoElement)) return;
      video.controls = this.controls();
      if (this.paused()) video.pause();
      // Some platforms only let a finger start it.
      else void video.play().catch(() => undefined);
    });
  }

  /** Only of still pictures there is ever a new one to wait for. */
  private follow(camera: Webcam, isPaused$: Observable<boolean>): Observable<unknown> {
    const isStill = camera.Type === Type.Image;
    const cycle = isStill ? (camera.RefreshCycle ?? 0) * 1000 : AGAIN;
    const once = defer(() => {
      this.expect();
      return this.pictures.of(camera);
    }).pipe(
      tap((element) => this.show(element)),
      retry({ delay: (error) => (error instanceof CameraError ? throwError(() => error) : timer(AGAIN)) }),
    );
    const rests$ = isStill ? isPaused$ : of(false);
    // Whoever goes on with it wants the next one at once.
    const next = () =>
      rests$.pipe(
        switchMap((rests, i) => (rests || !(i || cycle) ? NEVER : timer(i ? 0 : cycle))),
        take(1),
      );
    // The first one is never given up: the camera would be asked a second time before it has noticed.
    const held = rests$.pipe(
      skip(1),
      filter((rests) => rests && !!this.shown()),
    );
    return once.pipe(
      takeUntil(held),
      finalize(() => this.rest()),
      repeat({ delay: next }),
      catchError((error: CameraError) => {
        this.trouble.set(error.text);
        return EMPTY;
      }),
    );
  }

  private expect(): void {
    // One that loaded by itself has gone with its connection.
    if (!this.shown()?.isConnected) this.shown.set(undefined);
    this.late ??= setTimeout(() => this.trouble.set('WEBCAM.PICTURE.SILENT'), PATIENCE);
  }

  private rest(): void {
    clearTimeout(this.late);
    this.late = undefined;
  }

  private show(element: CameraElement | undefined): void {
    this.rest();
    this.trouble.set(undefined);
    this.shown.set(element);
    if (!element) return this.place().nativeElement.replaceChildren();
    const name: string = this.translate.instant('SHARED.IMG_ALT', { name: this.camera().Name ?? '' });
    if (element instanceof HTMLImageElement) element.alt = name;
    else {
      element.ariaLabel = name;
      element.onended = () => this.finished.emit();
    }
    this.place().nativeElement.replaceChildren(element);
  }

  /** Neither scrolled away nor covered by a page, a modal or another app. */
  private watchScreen() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const [isPageShown, modals, own] = [inject(SHOWN), inject(Modals), inject(OpenModal, { optional: true })];
    const isAppShown = toSignal(fromEvent(document, 'visibilitychange').pipe(map(() => !document.hidden)), {
      initialValue: !document.hidden,
    });
    const isInView = signal(false);
    const watcher = new IntersectionObserver((seen) => isInView.set(seen.at(-1)!.isIntersecting), { threshold: 0.1 });
    watcher.observe(nativeElement);
    inject(DestroyRef).onDestroy(() => watcher.disconnect());
    return computed(() => isInView() && isAppShown() && isPageShown() && modals.top() === (own ?? undefined));
  }
}

const SHOWN_BY: readonly (keyof Webcam)[] = ['Type', 'URL', 'AuthenticationMethod', 'User', 'Password', 'RefreshCycle'];
const showsTheSame = (one: Webcam, other: Webcam): boolean => SHOWN_BY.every((field) => one[field] === other[field]);
