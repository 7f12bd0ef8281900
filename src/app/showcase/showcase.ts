import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import {
  NumberRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  TimeRow,
  ToggleRow,
  ValueRow,
  WritePermissionRequired,
  type Choice,
  type Unit,
} from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { SegmentBar, type Segment } from '@app/widgets/segment-bar';
import { ShowcaseEditor } from './showcase-editor';

/** Every widget and row in each of its states, to look at while building them. Not part of the app that people get. */
@Component({
  selector: 'app-showcase',
  imports: [
    IonButton,
    IonIcon,
    NumberRow,
    PageHeader,
    RowGroup,
    SegmentBar,
    SelectRow,
    SettingsForm,
    TextRow,
    TimeRow,
    ToggleRow,
    ValueRow,
    WritePermissionRequired,
  ],
  providers: [ShowcaseEditor],
  templateUrl: './showcase.html',
})
export class Showcase {
  protected readonly editor = inject(ShowcaseEditor);
  protected readonly form = this.editor.settings;
  protected readonly tab = signal('settings');
  protected readonly tabs = computed<Segment[]>(() => [
    { value: 'settings', text: 'Settings', icon: 'settings-outline', changed: this.editor.changed() },
    { value: 'widgets', text: 'Widgets', icon: 'color-palette-outline' },
  ]);

  protected readonly units: Choice<string>[] = [
    { value: '°C', text: '°C' },
    { value: '°F', text: '°F' },
  ];
  protected readonly temperature = computed<Unit>(() =>
    this.editor.copy().unit === '°F'
      ? { text: '°F', decimals: 1, factor: 1.8, offset: 32 }
      : { text: '°C', decimals: 1 },
  );
  protected readonly difference = computed<Unit>(() => ({ ...this.temperature(), decimals: 2, offset: 0 }));

  constructor() {
    const timer = setInterval(() => this.editor.moveReading(), 1000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }
}
