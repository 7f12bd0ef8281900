/** The light sources and the day of a lamp model, for the projects that are made from it. */
export interface LightMixTemplate {
  readonly kind: string;
  /** Each light source with the channel that drives it. Those with a star are rated by their watts. */
  readonly sources: string;
  /** What they send out, where that is known more exactly. */
  readonly outputs?: string;
  /** When the mixes until noon begin, in hours; those after it mirror them. */
  readonly hours: string;
  /** The middle of the day, in hours. */
  readonly middle: number;
  /** How bright these mixes are. */
  readonly masters: string;
  /** Their temperatures. */
  readonly kelvins: string;
  /** What shines in the first mix, and what isn't at 100 % around noon. */
  readonly night: string;
  readonly noon?: string;
  /** The mixes between, where they aren't even steps. */
  readonly ramps?: readonly string[];
  /** Further colours of the lamp. Their time means nothing. */
  readonly colours?: { readonly time: number; readonly kelvins: string; readonly mixes?: readonly string[] };
}

/** What each light source sends out for each unit of a lamp's length: its watts and lumens. */
export const OUTPUTS = `1:0.07,5.55 3:0.04,21.2 5:0.05,12 10:0.38,30.1 13:0.83,36.2 17:0.72,230 18:0.27,102 19:0.78,272 21:0.3,99.9
  22:0.5,163 26:0.33,1.71 27:0.27,8.99 28:0.34,23.8 29:0.35,141 30:0.51,35.6 31:0.52,189 32:0.69,187 35:0.24,4.45
  36:0.85,269 37:0.18,8.48 38:0.33,15.5 39:0.22,49.3 42:0.43,220 43:0.75,244 44:0.38,198 46:0.49,28.9 48:0.39,200
  49:0.2,44.9 50:0.44,170 52:0.35,1.81 53:0.71,0.173 54:0.29,15 56:0.83,15.4 57:0.44,4.59 58:0.36,13.7
  59:0.32,28.8 60:0.37,21.8 61:0.76,309 62:0.54,174 63:0.23,0.323 64:0.84,0.732 66:0.41,0.0924 67:0.37,0.52
  68:0.11,5.18 69:0.74,24.6 70:0.46,36.5 71:0.69,173 72:0.99,507 73:0.16,35.9 74:0.18,92.3 75:0.6,148`;

const LIGHTBAR = { hours: '5 6 7 9', middle: 12, masters: '0.2 0.5 1 1' } as const;
const CORVANE = { ...LIGHTBAR, masters: '0.02 0.5 1 1' } as const;
const STICK = { hours: '5 6 8 11', middle: 12, masters: '0.03 0.5 0.8 1' } as const;
const LONG_DAY = { hours: '7 7.5 8', middle: 14, masters: '1 1 1' } as const;

/** A Corvane has names for colours that it doesn't mix. */
const DARK_COLOURS = { time: 0, kelvins: '4080 4740 5650 6550 7220', mixes: ['', '', '', '', ''] };

/** By their numbers. */
export const LIGHT_MIX_TEMPLATES: readonly LightMixTemplate[] = [
  {
    kind: 'Lirra Lightbar',
    sources: '1>2 3>1 19>5 17>4 5>0',
    outputs: `1:0.0668141660622364,5.6 3:0.0427907035436603,22.8 19:0.765717237498899,240.4
      17:0.693438696267936,224.2 5:0.0477259423246301,11.6`,
    ...LIGHTBAR,
    kelvins: '16100 4080 4740 5650',
    night: '1:100 19:1.5',
    ramps: ['3:3 19:13.5 17:38.5 5:100', '3:28.4 19:36.1 17:54.9 5:100'],
    colours: {
      time: 0,
      kelvins: '4080 4740 5650 6550 7220',
      mixes: [
        '3:3 19:13.5 17:38.5 5:100',
        '3:28.4 19:36.1 17:54.6 5:100',
        '1:100 3:100 19:100 17:100 5:100',
        '1:100 3:61.7 19:54.9 17:38.7',
        '1:100 3:48.8 19:39.7 17:18.1',
      ],
    },
  },
  {
    kind: 'Lirra Lightbar',
    sources: '52>8* 13>7* 1>2 3>1 22>6 19>5 5>0',
    ...LIGHTBAR,
    kelvins: '17010 13940 13840 13840',
    night: '1:100 19:1.5',
    colours: { time: 0, kelvins: '14060 13910 13850 13820 13800' },
  },
  {
    kind: 'Lirra Lightbar',
    sources: '52>8* 35>9* 13>7* 1>2 3>1 22>6 5>0',
    ...LIGHTBAR,
    masters: '0.2 0.5 0.8 1',
    kelvins: '18120 20800 20980 21030',
    night: '1:100',
    noon: '35:89.6 13:85 1:78.7 3:52.5 22:50.3 5:10',
    colours: { time: 720, kelvins: '20350 20700 20830 20910 20960 21000 21020 21040' },
  },
  {
    kind: 'Lirra Lightbar',
    sources: '13>7* 1>2 3>1 22>6 19>5 17>4 5>0',
    ...LIGHTBAR,
    kelvins: '17010 9980 9760 9680',
    night: '1:100 19:1.5',
    colours: { time: 0, kelvins: '10250 9910 9780 9720 9680' },
  },
  {
    kind: 'Corvane',
    sources: '31>0 32>1',
    ...CORVANE,
    kelvins: '10200 8940 8950 7730',
    night: '32:100',
    colours: DARK_COLOURS,
  },
  {
    kind: 'Corvane',
    sources: '27>0 28>1',
    ...CORVANE,
    kelvins: '18890 19740 20290 20680',
    night: '28:100',
    colours: DARK_COLOURS,
  },
  {
    kind: 'Corvane',
    sources: '29>0 30>1',
    ...CORVANE,
    kelvins: '17020 14600 13280 12290',
    night: '29:24.3 30:100',
    colours: DARK_COLOURS,
  },
  { kind: 'Corvane RGB', sources: '49>0 48>1 46>2', ...STICK, kelvins: '19720 14010 11230 9660', night: '46:100' },
  {
    kind: 'Lirra Drift-Rod',
    sources: '49>0 48>1 46>2 50>3',
    ...STICK,
    kelvins: '19720 11100 8260 7920',
    night: '46:100',
    colours: { time: 720, kelvins: '13280 10310 8660 7620 7880' },
  },
  {
    kind: 'Lirra KQ 70xx',
    sources: '13>7* 10>8 21>0 42>4 19>2 17>1 44>6 39>3 37>5*',
    ...LONG_DAY,
    masters: '0.03 1 1',
    kelvins: '21620 9300 8750',
    night: '13:100',
  },
  {
    kind: 'Lirra KQ 72xx',
    sources: '53>7* 52>8* 13>1* 36>3 10>0 43>6 19>2 42>4 37>5*',
    ...LONG_DAY,
    masters: '0.02 1 1',
    kelvins: '21620 15230 14340',
    night: '13:100',
  },
  {
    kind: 'Lirra KQ 74xx',
    sources: '53>8* 13>7* 10>0 19>2 17>1 42>4 44>6 39>3 37>5',
    ...LONG_DAY,
    masters: '0.03 1 1',
    kelvins: '21620 12320 10980',
    night: '13:100',
  },
  {
    kind: 'Lirra KQ 75xx',
    sources: '53>7* 63>8* 52>6* 56>2* 54>1* 59>0 21>4 19>3 18>5',
    ...LONG_DAY,
    masters: '0.02 1 1',
    kelvins: '20390 20350 20330',
    night: '54:100',
  },
  {
    kind: 'Lirra Lightbar 3,',
    sources: '60>13* 1>2 21>6 3>1 18>3 62>15* 5>0',
    ...LONG_DAY,
    kelvins: '18360 7460 6590',
    night: '60:1.5 1:100',
    colours: { time: 360, kelvins: '8510 7000 6560' },
  },
  {
    kind: 'Lirra Lightbar 3,',
    sources: '57>11* 54>7* 1>2 59>10 21>6 3>1 5>0',
    ...LONG_DAY,
    kelvins: '17570 17270 17250',
    night: '1:100 59:1.5',
    colours: { time: 0, kelvins: '17310 17250 17230' },
  },
  {
    kind: 'Lirra Lightbar 3,',
    sources: '58>12* 1>2 59>10 21>6 3>1 18>3 5>0',
    ...LONG_DAY,
    kelvins: '17570 12280 12000',
    night: '1:100 59:1.5',
    colours: { time: 360, kelvins: '12530 12140 12000' },
  },
  {
    kind: 'Lirra Lightbar 3,',
    sources: '64>16* 57>11* 54>7* 1>2 59>10 3>1 5>0',
    ...LONG_DAY,
    kelvins: '17830 26650 26990',
    night: '1:100 59:1.5',
    colours: { time: 0, kelvins: '26330 26810 26990' },
  },
  {
    kind: 'Lirra Lightbar 3,',
    sources: '57>11* 61>14* 38>17*',
    ...LONG_DAY,
    hours: '7 8',
    kelvins: '0 7410',
    night: '',
  },
  {
    kind: 'Lirra KQ 80xx',
    sources: '56>0* 69>1* 70>2 71>3 72>4 21>5 19>6 18>7 17>8 74>9 73>10 68>11* 75>12',
    ...LONG_DAY,
    kelvins: '12550 10650 10570',
    night: '75:50',
    noon: '75:0',
  },
  {
    kind: 'Lirra KQ 82xx',
    sources: '66>0* 67>1* 26>2* 56>3* 69>4* 70>5 71>6 72>7 21>8 19>9 18>10 68>11* 75>12',
    ...LONG_DAY,
    kelvins: '12550 16480 16690',
    night: '75:50',
    noon: '19:80 18:80 68:80 75:0',
  },
  {
    kind: 'Lirra KQ 85xx',
    sources: '66>0* 67>1* 26>2* 56>3* 69>4* 70>5 21>6 19>7 18>8 68>9* 75>10',
    ...LONG_DAY,
    kelvins: '12550 19300 19820',
    night: '75:50',
    noon: '19:80 18:80 68:80 75:0',
  },
];
