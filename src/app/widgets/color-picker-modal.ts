import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { getNameOfColor } from '@core/model/light-colors';
import { ModalFrame } from './modal-frame';
import { hexOf, readColor, type Shade, shadeOf } from './shade';

const PRESETS = ['#fff', '#000', '#2889e9', '#e920e9', '#fff500', 'rgb(236,64,64)'];

const RAINBOW = [0, 60, 120, 180, 240, 300, 359].map((hue) => hexOf({ hue, saturation: 100, brightness: 100 }));

/** The colours lie under the middle of the knob, which stops half its width before the ends. */
const trackOf = (colors: string[]) => `${colors.join()} calc(100% - 16px)`.replace(',', ' 16px,');

/** Chooses a colour, which it answers as "#" and six digits, or as it came when nobody has touched it. */
@Component({
  selector: 'app-color-picker-modal',
  imports: [IonInput, IonItem, ModalFrame, TranslatePipe],
  templateUrl: './color-picker-modal.html',
  styleUrl: './color-picker-modal.css',
})
export class ColorPickerModalPage {
  declare readonly result?: string;
  readonly color = input('#ffffff');
  readonly presetColors = input<readonly string[]>(PRESETS);

  protected readonly modals = inject(Modals);
  protected readonly chosen = linkedSignal(() => this.color());
  protected readonly hex = computed(() => this.toHex(this.chosen()));
  protected readonly presets = computed(() => this.presetColors().map(this.toHex));

  protected readonly nameOf = getNameOfColor;

  private readonly shade = linkedSignal<string, Shade>({
    source: this.hex,
    // A colour in whole numbers doesn't tell exactly where the sliders stand that have made it.
    computation: (hex, before) =>
      before && hexOf(before.value) === hex ? before.value : shadeOf(readColor(hex)!, before?.value),
  });
  protected readonly sliders = computed(() => {
    const shade = this.shade();
    const ends = (part: keyof Shade) => [0, 100].map((value) => hexOf({ ...shade, [part]: value }));
    const sliders: { part: keyof Shade; text: string; max: number; track: string[] }[] = [
      { part: 'hue', text: 'HUE', max: 359, track: RAINBOW },
      { part: 'saturation', text: 'SATURATION', max: 100, track: ends('saturation') },
      { part: 'brightness', text: 'BRIGHTNESS', max: 100, track: ends('brightness') },
    ];
    return sliders.map((slider) => ({
      ...slider,
      value: Math.round(shade[slider.part]),
      track: trackOf(slider.track),
    }));
  });

  protected mix(part: keyof Shade, slider: EventTarget | null): void {
    this.shade.update((shade) => ({ ...shade, [part]: (slider as HTMLInputElement).valueAsNumber }));
    this.chosen.set(hexOf(this.shade()));
  }

  /** What is half typed changes nothing yet. */
  protected type(text: string): void {
    const color = readColor(text);
    if (color) this.chosen.set(color.toHex());
  }

  private toHex(this: void, text: string): string {
    return readColor(text)?.toHex() ?? '#000000';
  }
}
