import { computed, signal } from '@angular/core';
import { checkFileContainsSensorData, checkFileContainsSettings } from '../parameter-file';
import { textsOf } from './file-texts';

/** The files that people want back. */
export class ChosenBackup {
  readonly files = signal<readonly File[]>([]);
  private readonly texts = textsOf(this.files);
  readonly settings = computed(() => only(this.texts().filter(checkFileContainsSettings)));
  readonly sensorData = computed(() => only(this.texts().filter(checkFileContainsSensorData)));
  /** The settings first; none unless every file is recognised. */
  readonly accepted = computed(() => {
    const known = [this.settings(), this.sensorData()].filter((text) => text !== undefined);
    return known.length === this.files().length ? known : [];
  });
  /** Something else was chosen. */
  readonly isWrong = computed(() => this.texts().length > 0 && !this.accepted().length);
}

const only = ([one, ...others]: string[]): string | undefined => (others.length ? undefined : one);
