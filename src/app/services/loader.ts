import { inject, Injectable } from '@angular/core';
import { type TranslationObject, TranslateService } from '@ngx-translate/core';

/** Loads a feature's texts in one language. */
export type Texts = (language: string) => Promise<{ default: TranslationObject }>;

/** A part of the app that is loaded when it is first shown, and the texts that only its feature has. */
export interface Loadable<Loaded> {
  readonly load: () => Promise<Loaded>;
  readonly texts?: Texts;
}

/** Loads a part of the app with its texts, in the language in use: without them it would show their keys. */
@Injectable({ providedIn: 'root' })
export class Loader {
  private readonly translate = inject(TranslateService);
  /** In which language. */
  private readonly added = new Map<Texts, string>();

  async load<Loaded>({ load, texts }: Loadable<Loaded>): Promise<Loaded> {
    const [loaded] = await Promise.all([load(), texts && this.add(texts)]);
    return loaded;
  }

  private async add(texts: Texts): Promise<void> {
    const language = this.translate.getCurrentLang() ?? 'en';
    if (this.added.get(texts) === language) return;
    const { default: added } = await texts(language);
    this.translate.setTranslation(language, added, true);
    this.added.set(texts, language);
  }
}
