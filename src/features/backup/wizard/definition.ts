import { computed, inject, Injectable, signal } from '@angular/core';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { CONSTANTS } from '@core/model/constants';
import { getParaDefsFileName } from '@core/model/definition-file';
import { Http } from '@platform/http';
import { isDefinition, textOf } from '../parameter-file';
import { textsOf } from './file-texts';

const LONGEST_DOWNLOAD = 25_000;

/** The maker's list of the device's settings. Where the maker's server doesn't help, people may have the file. */
@Injectable()
export class Definition {
  private readonly http = inject(Http);
  private readonly device = inject(CURRENT_DEVICE).get();

  /** Nothing for a product that has none. */
  readonly name = getParaDefsFileName(this.device?.productId ?? 0, this.device?.firmwareVersion ?? 0);
  readonly files = signal<readonly File[]>([]);
  private readonly texts = textsOf(this.files);
  private readonly downloaded = signal<string | undefined>(undefined);

  readonly text = computed(() => this.downloaded() ?? (this.isExpected() ? this.texts()[0] : undefined));
  /** Another file was chosen. */
  readonly isWrong = computed(() => this.texts().length > 0 && !this.isExpected());

  private readonly isExpected = computed(() => {
    const names = this.files().map(({ name }) => name.toLowerCase());
    return names.length === 1 && names[0] === this.name?.toLowerCase() && isDefinition(this.texts()[0] ?? '');
  });

  /** Afterwards there is a text, if all went well. Servers also answer with a page of theirs. */
  async download(): Promise<void> {
    try {
      const reply = await this.http.send({ url: `${CONSTANTS.PARADEFS_URL}${this.name}`, limit: LONGEST_DOWNLOAD });
      const text = reply.ok ? textOf(new Uint8Array(await reply.arrayBuffer())) : '';
      if (isDefinition(text)) this.downloaded.set(text);
    } catch {
      // No network, perhaps.
    }
  }
}
