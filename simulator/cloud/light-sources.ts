import type { ApiLightsource } from '@core/model/light-spectrum';

/** Number, colour code and strongest wavelength; of white ones also how much blue there is beside it. */
const SAMPLES = `1:2,472 3:1,527 5:0,623 10:10,472 13:7,458 17:4,578/1.9 18:3,560/1.2 19:5,549/1.9 21:6,551/2.3
  22:6,550/2.5 26:8,420 27:7,452 28:10,469 29:5,550/0.8 30:10,469 31:5,565/1.4 32:6,550/4.3 35:9,440 36:24,540/2.6 37:17,660
  38:17,660 39:22,625 42:20,525 43:6,551/2.5 44:21,589 46:10,465 48:20,525 49:22,625 50:4,580/0.4 52:8,420 53:26,386 54:7,462
  56:9,440 57:11,430 58:12,455 59:10,475 60:13,465 61:14,560/0.7 62:15,600/0.3 63:27,405 64:16,400 66:26,385 67:27,405
  68:17,660 69:7,452 70:10,472 71:23,500 72:20,525 73:22,625 74:21,590 75:28,530/4.8`;

const bell = (wavelength: number, peak: number, width: number): number =>
  Math.exp(-0.5 * ((wavelength - peak) / (width / 2.355)) ** 2);

/** Coloured LEDs shine around one wavelength. White ones are blue, and turn much of that into broad yellow light. */
const strengthAt = (wavelength: number, peak: number, blue?: number): number =>
  blue === undefined
    ? bell(wavelength, peak, peak < 560 ? 30 : 20)
    : blue * bell(wavelength, 450, 20) + bell(wavelength, peak, wavelength < peak ? 95 : 130);

/** Made light sources, like those of the lamps that the app knows. */
export const sampleLightSources = (): ApiLightsource[] =>
  SAMPLES.split(/\s+/).map((sample) => {
    const [ID = 0, ColorCode = 0, peak = 0, blue] = sample.split(/[:,/]/).map(Number);
    const wavelengths = Array.from({ length: 85 }, (_, i) => 360 + 5 * i);
    return {
      ID,
      name: `Sample ${ID}`,
      ColorCode,
      spectrum: wavelengths.map((x) => ({ x, y: strengthAt(x, peak, blue) })),
    };
  });
