import { inject, Injectable, signal } from '@angular/core';
import { ResourceLists } from '@app/feature/resource-lists';
import type { Choice } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { forkJoin, type Observable, tap } from 'rxjs';

/** Added to the index of a variable channel. */
const VARIABLE = 128;

/** The illumination channels that a colour of a lightbar can follow. */
@Injectable()
export class LightChoices {
  private readonly device = inject(DEVICE);
  private readonly lists = inject(ResourceLists);
  readonly all = signal<readonly Choice<number>[]>([]);

  read(): Observable<unknown> {
    const kinds = [this.lists.of(this.device, 'variableIlluminations'), this.lists.of(this.device, 'illumination')];
    return forkJoin(kinds).pipe(
      tap(([variable = [], fixed = []]) =>
        this.all.set([
          ...variable.map(({ index, name }) => ({ value: VARIABLE + index, text: name })),
          ...fixed.map(({ index, name, description }) => ({
            value: index,
            text: description ? `${name} – ${description}` : name,
          })),
        ]),
      ),
    );
  }
}
