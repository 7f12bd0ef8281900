import { inject, Injectable, Injector } from '@angular/core';
import { TranslateDefaultParser } from '@ngx-translate/core';
import { LocaleNumberPipe } from './locale-number.pipe';

/** Writes the numbers that are put into texts with the user's decimal mark: "1,5 Sekunden". */
@Injectable()
export class TextValues extends TranslateDefaultParser {
  // The texts are there before the locale is known.
  private readonly injector = inject(Injector);

  protected override formatValue(value: unknown, context?: { readonly key: string }): string | undefined {
    return typeof value === 'number'
      ? this.injector.get(LocaleNumberPipe).typed(`${value}`)
      : super.formatValue(value, context as never);
  }
}
