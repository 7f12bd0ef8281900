import { inject, Injectable } from '@angular/core';
import { readBeside } from '@app/feature/read-beside';
import { type ListedResource, ResourceLists } from '@app/feature/resource-lists';
import type { Choice } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { concat, forkJoin, map } from 'rxjs';

/** Added to the index of a variable channel. */
const VARIABLE = 128;

/** The illumination channels that a colour of a lightbar can follow: their numbers at once, and their names as soon as these are read. */
@Injectable()
export class LightChoices {
  private readonly device = inject(DEVICE);
  private readonly lists = inject(ResourceLists);

  readonly all = readBeside(
    concat(
      ...(['unnamed', 'of'] as const).map((way) =>
        forkJoin([
          this.lists[way](this.device, 'variableIlluminations'),
          this.lists[way](this.device, 'illumination'),
        ]).pipe(map(([variable, fixed]) => [...variable.map(choice(VARIABLE)), ...fixed.map(choice(0))])),
      ),
    ),
    [],
  );
}

const choice =
  (first: number) =>
  ({ index, name, description }: ListedResource): Choice<number> => ({
    value: first + index,
    text: description ? `${name} – ${description}` : name,
  });
