import { Component, computed, DestroyRef, inject, model, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSegment } from '@ionic/angular/ion-segment';
import {
  ChoiceRows,
  NumberRow,
  PickRow,
  ReadingRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  TimeRow,
  ToggleRow,
  ValueRow,
  type Choice,
  type Unit,
} from '@app/forms';
import { AccordionListComponent } from '@app/widgets/accordion-list';
import { AdvancedSelectComponent } from '@app/widgets/advanced-select';
import { Chart } from '@app/widgets/chart';
import { chartLine } from '@app/widgets/chart-look';
import { FileChooserComponent } from '@app/widgets/file-chooser';
import { GaugeComponent } from '@app/widgets/gauge';
import { PageHeader } from '@app/widgets/page-header';
import { ProgressBarComponent } from '@app/widgets/progress-bar';
import { Tab, TabBar, TabViews } from '@app/widgets/tab-views';
import type { Verdict } from '@app/widgets/verdict';
import { ChartsShowcase } from './charts';
import { CommandsShowcase } from './commands';
import { GuidesShowcase } from './guides';
import { PickedRowsShowcase } from './picked-rows';
import { ShowcaseEditor } from './showcase-editor';

/** Every widget and row in each of its states, to look at while building them. Not part of the app that people get. */
@Component({
  selector: 'app-showcase',
  imports: [
    AccordionListComponent,
    AdvancedSelectComponent,
    Chart,
    ChartsShowcase,
    ChoiceRows,
    CommandsShowcase,
    FileChooserComponent,
    GaugeComponent,
    GuidesShowcase,
    IonButton,
    IonContent,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    NumberRow,
    PageHeader,
    PickedRowsShowcase,
    PickRow,
    ProgressBarComponent,
    ReadingRow,
    RowGroup,
    SelectRow,
    SettingsForm,
    Tab,
    TabBar,
    TabViews,
    TextRow,
    TimeRow,
    ToggleRow,
    ValueRow,
  ],
  providers: [ShowcaseEditor],
  templateUrl: './showcase.html',
  styles: `
    .gauges {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-around;
      gap: var(--app-pad);
      padding: var(--app-pad);
      border-radius: var(--app-radius);
      background: var(--app-surface);
    }
    p {
      margin: 0;
      padding: 0 var(--app-pad) var(--app-pad);
    }
  `,
})
export class Showcase {
  protected readonly editor = inject(ShowcaseEditor);
  protected readonly form = this.editor.settings;
  readonly tab = model('Settings');

  protected readonly units: Choice<string>[] = [
    { value: '°C', text: '°C' },
    { value: '°F', text: '°F' },
  ];
  protected readonly feeders = [1, 2, 3].map((value) => ({ value, text: `Feeder ${value}` }));
  protected readonly manySources = Array.from({ length: 30 }, (_, i) => ({ value: i, text: `Timer ${i + 1}` }));
  protected readonly temperature = computed<Unit>(() =>
    this.editor.copy().unit === '°F'
      ? { text: '°F', decimals: 1, factor: 1.8, offset: 32 }
      : { text: '°C', decimals: 1 },
  );
  protected readonly difference = computed<Unit>(() => ({ ...this.temperature(), decimals: 2, offset: 0 }));

  protected readonly thresholds = { 0: '#e15959', 24: '#aee159', 27: '#e15959' };
  protected readonly temperatures = [25.4, 21, 31, 99];
  /** What stands at the top of a details page. */
  protected readonly heads: {
    value: number;
    verdict?: Verdict;
    state?: string;
    good?: { from: number; to: number };
  }[] = [
    { value: 25.4, verdict: 'good', good: { from: 24, to: 27 } },
    { value: 21, verdict: 'low', good: { from: 24, to: 27 } },
    { value: 31, verdict: 'high', state: 'Heater runs too long' },
    { value: 25.4, verdict: 'faulty' },
    { value: NaN },
  ];
  protected readonly shapes = ['full', 'arch', 'semi'] as const;

  protected readonly chosen = signal<readonly unknown[]>([2, 10]);
  protected readonly sources = [10, 2, 3, 11, 12].map((id) => ({ id, name: `Sensor ${id}`, kind: id % 2 }));
  protected readonly kinds = [
    { id: 0, name: 'Temperature' },
    { id: 1, name: 'Conductivity' },
  ];
  protected readonly fields = {
    itemValueField: 'id',
    itemTextField: 'name',
    itemGroupField: 'kind',
    groupValueField: 'id',
    groupTextField: 'name',
  };

  protected readonly chart = {
    series: ['Display tank °C', 'Quarantine tank °C'].map((name, line) => ({
      ...chartLine(line),
      name,
      data: Array.from({ length: 97 }, (_, quarter) => [
        Date.UTC(2026, 11, 31, 0, quarter * 15),
        Number((25 - line / 2 + Math.sin(quarter / 15) * 0.6).toFixed(2)),
      ]),
    })),
  };

  constructor() {
    const timer = setInterval(() => this.editor.moveReading(), 1000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }
}
