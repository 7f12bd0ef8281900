import {
  Component,
  computed,
  contentChildren,
  DestroyRef,
  Directive,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';

/** One place of a picture row: `<div picture #place="picture">`. What it holds can rest until `place.isShown()`. */
@Directive({
  selector: '[picture]',
  exportAs: 'picture',
  host: { role: 'group', style: 'flex: 0 0 100%; min-width: 0; scroll-snap-align: start; scroll-snap-stop: always' },
})
export class Picture {
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly onScreen = signal(false);
  /** Most of it can be seen. */
  readonly isShown = this.onScreen.asReadonly();

  constructor() {
    const watcher = new IntersectionObserver((seen) => this.onScreen.set(seen.at(-1)!.isIntersecting), {
      threshold: 0.6,
    });
    watcher.observe(this.element);
    inject(DestroyRef).onDestroy(() => watcher.disconnect());
  }
}

/** Pictures side by side, one at a time, which a finger turns. The dots below tell where one is. */
@Component({
  selector: 'app-picture-row',
  template: `
    <div #row class="pictures" tabindex="0" (pointerdown)="touched.set({})"><ng-content /></div>
    @if (pictures().length > 1) {
      <div class="dots">
        @for (picture of pictures(); track picture) {
          <button
            type="button"
            [attr.aria-label]="$index + 1 + ' / ' + pictures().length"
            [attr.aria-current]="picture === current()"
            (click)="turnTo(picture)"
          ></button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }
    .pictures {
      display: flex;
      flex: 1;
      overflow-x: auto;
      min-height: 0;
      overscroll-behavior-x: contain;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    .dots {
      display: flex;
      justify-content: center;
    }
    button {
      display: grid;
      place-content: center;
      width: 24px;
      height: 28px;
      background: none;
    }
    button::after {
      width: 8px;
      height: 8px;
      border-radius: 50%;
      background: var(--app-soft);
      content: '';
      opacity: 0.5;
    }
    button[aria-current='true']::after {
      background: var(--app-accent);
      opacity: 1;
    }
  `,
})
export class PictureRow {
  /** Milliseconds after which the next picture comes by itself. Not for those who want little to move. */
  readonly every = input(0);

  protected readonly pictures = contentChildren(Picture);
  private readonly row = viewChild.required<ElementRef<HTMLElement>>('row');
  private readonly shown = computed(() => this.pictures().find((picture) => picture.isShown()));
  /** Also while none can be seen. */
  protected readonly current = linkedSignal<Picture | undefined, Picture | undefined>({
    source: this.shown,
    computation: (shown, before) => shown ?? before?.value,
  });
  protected readonly touched = signal({});

  constructor() {
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    effect((onCleanup) => {
      // Whoever turns the row has the whole time to look.
      this.current();
      this.touched();
      if (!this.every() || isCalm) return;
      const timer = setInterval(() => this.turnOn(), this.every());
      onCleanup(() => clearInterval(timer));
    });
  }

  protected turnTo(picture: Picture): void {
    const { nativeElement: row } = this.row();
    row.scrollTo({ left: this.pictures().indexOf(picture) * row.clientWidth, behavior: 'smooth' });
  }

  private turnOn(): void {
    const shown = this.shown();
    const next = shown && (this.pictures()[this.pictures().indexOf(shown) + 1] ?? this.pictures()[0]);
    if (next) this.turnTo(next);
  }
}
