import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Alerts } from '@app/services/alerts';

/** In a component's constructor: asks with the title and message of this text. */
export function confirmDeletion(text: string): () => Promise<boolean> {
  const [alerts, translate] = [inject(Alerts), inject(TranslateService)];
  return () => {
    const { TITLE, MESSAGE } = translate.instant(text);
    return alerts.ask(TITLE, MESSAGE);
  };
}
