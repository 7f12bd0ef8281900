import { Component, signal } from '@angular/core';
import { type Curve, DayChart, type EntryTime } from '@app/widgets/day-chart';
import type { CurveEntry } from '@app/widgets/day-curve';
import { SpectrumChart } from '@app/widgets/spectrum-chart';
import { TriangleColorPickerComponent } from '@app/widgets/triangle-color-picker';
import { lightOf } from '@core/model/light-spectrum';

const HOUR = 60;
const YELLOW = '#f4df42';
const hues = (count: number) => Array.from({ length: count }, (_, i) => `hsl(${(i * 360) / count} 80% 55%)`);

const point = (at: number, value: number, colour?: string): CurveEntry => ({ at, value, colour });

/** As the app's lists do: in the order of their times. */
const withEntry = ({ entries, ...curve }: Curve, index: number, entry?: CurveEntry): Curve => ({
  ...curve,
  entries: entries.toSpliced(index, 1, ...(entry ? [entry] : [])).sort((one, other) => one.at - other.at),
});

/** What a finger edits, each as one of its users has it. */
@Component({
  selector: 'app-charts-showcase',
  imports: [DayChart, SpectrumChart, TriangleColorPickerComponent],
  template: `
    <div class="group-head"><h2>Dimmed light</h2></div>
    <app-day-chart
      [curves]="[light()]"
      [edited]="0"
      (moved)="light.set(withEntry(light(), $event.index, $event.entry))"
      (pressed)="light.set(withEntry(light(), $event))"
      (tapped)="light.set(withEntry(light(), light().entries.length, $event))"
    />

    <div class="group-head"><h2>Switched light and pumps</h2></div>
    <app-day-chart
      crossing
      [curves]="[pumps()]"
      [edited]="0"
      (moved)="pumps.set(withEntry(pumps(), $event.index, $event.entry))"
    />

    <div class="group-head"><h2>A year in step</h2></div>
    @for (curve of [sun, brightness]; track $index) {
      <app-day-chart
        axis="year"
        [curves]="[curve()]"
        [edited]="0"
        [inStep]="season()"
        (moving)="season.set($event)"
        (moved)="moveSeason(curve, $event)"
      />
    }

    <div class="group-head"><h2>Sixteen lamps</h2></div>
    <app-day-chart
      [curves]="lamps()"
      [edited]="3"
      [inStep]="lampTime()"
      (moving)="lampTime.set($event)"
      (moved)="moveLamp($event.index, $event.entry)"
    />

    <div class="group-head"><h2>Light in its colours</h2></div>
    <app-day-chart
      [curves]="[mix()]"
      [edited]="0"
      [mark]="14.5 * 60"
      (moved)="mix.set(withEntry(mix(), $event.index, $event.entry))"
    />

    <div class="group-head"><h2>The light of a mix</h2></div>
    <app-spectrum-chart [mix]="leds" />

    <div class="group-head"><h2>Moonlight</h2></div>
    <div class="moons">
      <triangle-color-picker size="140" [moonColorWord]="moon()" (colorCommit)="moon.set($event)" />
      <triangle-color-picker disabled size="140" [moonColorWord]="1023" />
    </div>
    <p class="moon">{{ moon() }}</p>

    <div class="group-head"><h2>Only to look at</h2></div>
    <app-day-chart [axis]="{ from: 9862, to: 9904 }" [curves]="[ramp]" />
  `,
  styles: `
    .moons {
      display: flex;
      justify-content: space-around;
    }
  `,
})
export class ChartsShowcase {
  protected readonly withEntry = withEntry;

  protected readonly light = signal<Curve>({
    name: 'Blue',
    colour: '#206eea',
    entries: [point(0, 0), point(8 * HOUR, 0), point(9.5 * HOUR, 45.5), point(12 * HOUR, 80), point(20 * HOUR, 10)],
  });

  protected readonly pumps = signal<Curve>({
    name: 'Front',
    colour: '#00a0a0',
    entries: [
      { at: 0, until: 0, value: 40, moves: 'value', colour: '#4caf50' },
      { at: 8 * HOUR, until: 12 * HOUR, value: 80 },
      { at: 14 * HOUR, until: 16 * HOUR, value: 100, moves: 'time', colour: YELLOW },
      { at: 22 * HOUR, until: 2 * HOUR, value: 60, colour: '#6a4fb8' },
    ],
  });

  protected readonly sun = signal<Curve>({ name: 'Sun', colour: YELLOW, entries: [point(59, 60), point(243, 90)] });
  protected readonly brightness = signal<Curve>({
    name: 'Brightness',
    colour: '#206eea',
    entries: [point(59, 30), point(243, 75)],
  });
  protected readonly season = signal<EntryTime | undefined>(undefined);

  protected readonly lamps = signal<Curve[]>(
    hues(16).map((colour, lamp) => ({
      name: `Lamp ${lamp + 1}`,
      colour,
      entries: Array.from({ length: 24 }, (_, i) =>
        point(i * HOUR, Math.round((50 + 3 * lamp) * Math.sin((i / 23) * Math.PI) ** 2)),
      ),
    })),
  );
  protected readonly lampTime = signal<EntryTime | undefined>(undefined);

  protected readonly mix = signal<Curve>({
    name: 'Average',
    colour: YELLOW,
    entries: [
      { ...point(6 * HOUR, 5, '#ff8a2b'), moves: 'time' },
      { ...point(10 * HOUR, 70, '#fff1e6'), moves: 'time' },
      { ...point(16 * HOUR, 70, '#dfe7ff'), moves: 'time' },
      { ...point(21 * HOUR, 5, '#3a50e0'), moves: 'time' },
    ],
  });

  protected readonly leds = [450, 530, 620].map((peak) => ({
    light: lightOf([-40, 0, 40].map((distance) => ({ x: peak + distance, y: distance ? 0 : 1 }))),
    watts: 1,
    brightness: 60,
  }));
  protected readonly moon = signal(19208);

  protected readonly ramp: Curve = { name: 'Light', colour: YELLOW, entries: [point(9862, 50), point(9904, 100)] };

  protected moveSeason(season: typeof this.sun, { index, entry }: { index: number; entry: CurveEntry }): void {
    const other = season === this.sun ? this.brightness : this.sun;
    season.set(withEntry(season(), index, entry));
    other.set(withEntry(other(), index, { ...other().entries[index]!, at: entry.at }));
  }

  protected moveLamp(index: number, entry: CurveEntry): void {
    this.lamps.update((lamps) =>
      lamps.map((lamp, i) => withEntry(lamp, index, i === 3 ? entry : { ...lamp.entries[index]!, at: entry.at })),
    );
  }
}
