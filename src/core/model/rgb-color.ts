/** A 5-bit and a 6-bit channel times these give an 8-bit one. */
const bit5multiplier = 8.225806;
const bit6multiplier = 4.047619;

/** A colour, with the packed words and texts in which devices and screens keep it. Channels are whole numbers to 255. */
export class RGBColor {
  Red = 0;
  Green = 0;
  Blue = 0;
  /** 255 is opaque. */
  Alpha = 0;

  /**
   * From a word of 16 or 32 bits, a hexadecimal text, or a list of channels. A 32-bit word has red in its lowest byte;
   * without `rgbOrder` blue.
   */
  constructor(value?: number | string | readonly number[], bits?: 16 | 32, rgbOrder = true) {
    if (typeof value === 'string') this.fromHex(value);
    else if (typeof value === 'object') this.fromRGB(...(value as [number, number, number, number?]));
    else if (value !== undefined && bits === 16) this.fromWord16(value);
    else if (value !== undefined && bits === 32) this.fromWord32(value, rgbOrder);
  }

  /** The colour of white light of a colour temperature. */
  static calcRGBFromCCT(kelvin: number): RGBColor {
    const t = kelvin / 100;
    const warm = () => [
      255,
      99.4708025861 * Math.log(t) - 161.1195681661,
      t <= 19 ? 0 : 138.5177312231 * Math.log(t - 10) - 305.0447927307,
    ];
    const cold = () => [329.698727446 * (t - 60) ** -0.1332047592, 288.1221695283 * (t - 60) ** -0.0755148492, 255];
    const channels = t <= 66 ? warm() : cold();
    const scale = Math.min(1, 255 / Math.max(...channels));
    return new RGBColor(channels.map((channel) => Math.trunc(clamp(channel * scale))));
  }

  /** From a device's 16-bit word: 5 bits of red, 6 of green, 5 of blue. */
  fromWord16(word: number): void {
    this.fromRGB(
      ((word >> 11) & 31) * bit5multiplier,
      ((word >> 5) & 63) * bit6multiplier,
      (word & 31) * bit5multiplier,
    );
  }

  toWord16(): number {
    const [red, green, blue] = [this.Red / bit5multiplier, this.Green / bit6multiplier, this.Blue / bit5multiplier];
    return Math.round(blue) + Math.round(green) * 32 + Math.round(red) * 2048;
  }

  /** The order with blue in the lowest byte carries no opacity. */
  fromWord32(word: number, rgbOrder = true): void {
    const [low, middle, high] = [word & 255, (word >> 8) & 255, (word >> 16) & 255];
    if (rgbOrder) this.fromRGB(low, middle, high, (word >> 24) & 255);
    else this.fromRGB(high, middle, low, this.Alpha);
  }

  toWord32(rgbOrder = true): number {
    return rgbOrder
      ? this.Red + this.Green * 0x100 + this.Blue * 0x10000 + this.Alpha * 0x1000000
      : this.Blue + this.Green * 0x100 + this.Red * 0x10000;
  }

  /** From 3, 4, 6 or 8 hexadecimal digits with or without "#"; any other text leaves the colour as it is. */
  fromHex(text: string): void {
    const digits = /^#?([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.exec(text)?.[1];
    if (!digits) return;
    const channels = digits.length < 6 ? [...digits].map((digit) => digit + digit) : digits.match(/../g)!;
    this.fromRGB(...(channels.map((channel) => parseInt(channel, 16)) as [number, number, number, number?]));
  }

  toHex(withAlpha = false): string {
    const channels = [this.Red, this.Green, this.Blue, ...(withAlpha ? [this.Alpha] : [])];
    return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
  }

  fromRGB(red: number, green: number, blue: number, alpha = 255): void {
    [this.Red, this.Green, this.Blue, this.Alpha] = [red, green, blue, alpha].map(Math.round) as [
      number,
      number,
      number,
      number,
    ];
  }

  /** False, and the colour stays, when every channel would pass the limit. */
  lighten(percent: number, limitPercent = 0): boolean {
    const amount = (percent / 100) * 255;
    const ceiling = limitPercent ? (limitPercent / 100) * 255 : 255;
    return this.shift(amount, (channel) => channel > ceiling);
  }

  /** False, and the colour stays, when every channel would pass the limit. */
  darken(percent: number, limitPercent = 0): boolean {
    const amount = (percent / 100) * 255;
    const floor = limitPercent ? 255 * (1 - limitPercent / 100) : 0;
    return this.shift(-amount, (channel) => channel < floor);
  }

  private shift(amount: number, isBeyond: (channel: number) => boolean): boolean {
    const [red, green, blue] = [this.Red + amount, this.Green + amount, this.Blue + amount];
    if ([red, green, blue].every(isBeyond)) return false;
    this.fromRGB(clamp(red), clamp(green), clamp(blue), this.Alpha);
    return true;
  }
}

function clamp(channel: number): number {
  return Math.min(255, Math.max(0, channel));
}
