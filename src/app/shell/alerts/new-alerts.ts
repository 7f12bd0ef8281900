import { Component, inject, linkedSignal } from '@angular/core';
import { AlarmProvider } from './alarm-provider';
import type { AppAlert } from './app-alert';

const textOf = ({ title, message }: AppAlert): string => `${title}: ${message}`;

/** Tells those who hear the screen what has just happened. The bell only counts it. */
@Component({
  selector: 'app-new-alerts',
  template: '{{ news() }}',
  host: { class: 'spoken', role: 'status' },
})
export class NewAlerts {
  protected readonly news = linkedSignal<readonly AppAlert[], string>({
    source: inject(AlarmProvider).alerts,
    computation: (alerts, before) => {
      const known = before?.source.map(textOf);
      const texts = alerts.map(textOf);
      return texts.filter((text) => !known?.includes(text)).join('\n');
    },
  });
}
