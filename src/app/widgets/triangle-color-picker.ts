import { booleanAttribute, Component, computed, input, linkedSignal, numberAttribute, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { followFinger, type Pixel } from './finger';
import {
  CORNERS,
  type Mix,
  mixAtPlace,
  mixedColor,
  mixOfWord,
  placeOfMix,
  shares,
  withShare,
  wordOfMix,
} from './moon-color';
import { readColor } from './shade';

const NAMES = ['LIGHT_BLUE', 'ROYAL_BLUE', 'WHITE'];
const ALL = 0x7fff;
let count = 0;

/** Mixes moonlight of three LED colours: a finger moves the mark in their triangle, the keys one colour at a time. */
@Component({
  selector: 'triangle-color-picker',
  imports: [TranslatePipe],
  templateUrl: './triangle-color-picker.html',
  styleUrl: './triangle-color-picker.css',
  host: { '[class.off]': 'disabled()', '[style.--size]': 'size() + "px"' },
})
export class TriangleColorPickerComponent {
  readonly size = input(220, { transform: numberAttribute });
  /** As the device has it; without one the last stays. */
  readonly moonColorWord = input<number | null>();
  readonly cornerColorLB = input('#50c8ff');
  readonly cornerColorRB = input('#1e28dc');
  readonly cornerColorW = input('#ffffff');
  readonly disabled = input(false, { transform: booleanAttribute });

  /** While a finger moves the mark. */
  readonly colorChange = output<number>();
  /** When it is lifted. */
  readonly colorCommit = output<number>();

  private readonly mix = linkedSignal<number | null | undefined, Mix>({
    source: this.moonColorWord,
    // The word is coarser than the finger: when it comes back, the mark stays where it was put.
    computation: (word, before) =>
      before && (word ?? wordOfMix(before.value)) === wordOfMix(before.value) ? before.value : mixOfWord(word ?? ALL),
  });
  protected readonly id = `moon-color-${count++}`;
  protected readonly colors = computed(() => [this.cornerColorLB(), this.cornerColorRB(), this.cornerColorW()]);
  protected readonly corners = computed(() =>
    CORNERS.map((corner, i) => {
      const [one, other] = CORNERS.filter((_, other) => other !== i) as [Pixel, Pixel];
      return {
        ...corner,
        // Where nothing of its colour is left.
        end: { x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 },
        color: this.colors()[i]!,
        name: `APP.MOON_COLOR.${NAMES[i]}`,
        percent: Math.round(shares(this.mix())[i]! * 100),
      };
    }),
  );
  protected readonly triangle = CORNERS.map(({ x, y }) => `${x},${y}`).join(' ');
  protected readonly mark = computed(() => ({
    ...placeOfMix(this.mix()),
    color: mixedColor(
      this.mix(),
      this.colors().map((color) => readColor(color)!),
    ),
  }));

  constructor() {
    followFinger({
      press: (at) => {
        this.moveTo(at);
        return true;
      },
      move: (at) => this.moveTo(at),
      lift: () => this.commit(),
      cancel: () => this.commit(),
    });
  }

  protected setShare(color: number, slider: EventTarget | null): void {
    this.change(withShare(this.mix(), color, (slider as HTMLInputElement).valueAsNumber / 100));
  }

  protected commit(): void {
    this.colorCommit.emit(wordOfMix(this.mix()));
  }

  private moveTo({ x, y }: Pixel): void {
    this.change(mixAtPlace({ x: x / this.size(), y: y / this.size() }));
  }

  private change(mix: Mix): void {
    const isNew = mix.some((part, i) => Math.abs(part - this.mix()[i]!) > 1e-6);
    this.mix.set(mix);
    if (isNew) this.colorChange.emit(wordOfMix(mix));
  }
}
