import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Loader, type Loadable } from '@app/services/loader';
import type { QuarvDevice } from '@core/model/quarv-device';
import { defer, map, type Observable, of, switchMap } from 'rxjs';
import { inTurn, type Resource } from './bound-rows';
import type { Listed, Resources } from './device-resources';
import { resourcesOf } from './feature';

// What a feature tells others of its resources: the logbook of its sensors, the display of its timers. They ask here, and never
// import each other.

/** The kinds of resources that lists of other features can show. */
export type ResourceKindName =
  | 'dosingPumps'
  | 'feeders'
  | 'feedPauses'
  | 'flowSensors'
  | 'illumination'
  | 'ionWarden'
  | 'khWarden'
  | 'levelControls'
  | 'levelSensors'
  | 'lightscenes'
  | 'maintenances'
  | 'oneToTenVInterfaces'
  | 'progLogic'
  | 'reminders'
  | 'sensors'
  | 'stirrers'
  | 'streamGroups'
  | 'switches'
  | 'timers'
  | 'variableIlluminations';

/** A kind that a feature has, named in its `index.ts`. */
export interface ResourceKind extends Loadable<ResourceSource> {
  readonly name: ResourceKindName;
}

/** Where the resources of a kind come from. */
export interface ResourceSource<R extends Named = Named> {
  resources(device: QuarvDevice): Resources<R>;
  /** The key of what people call one of them, as "Timer" for "Timer 2", where it has no name of its own. */
  readonly noun?: string;
  /** The descriptions are keys of texts, as with the LEDs that a luminaire names itself. */
  translateDescription?(device: QuarvDevice): boolean;
  /** For resources that measure: what the device keeps of it, and the fields of the record that tell that. */
  measured?(record: R, device: QuarvDevice): Measured | undefined;
  readonly measuredBy?: readonly string[];
}

interface Named extends Resource {
  /** The user's own name for it, where it can have one. */
  readonly description?: string;
}

export interface ListedResource {
  readonly index: number;
  /** As "Temperature 2" or "Timer 3". */
  readonly name: string;
  /** The user's own name for it, or an empty text. */
  readonly description: string;
  /** Where the device keeps what it measures. */
  readonly measured?: Measured;
}

export interface Measured {
  /** The number under which the logbook keeps it. */
  readonly source: number;
  /** Each value is kept in all of these. */
  readonly units: readonly string[];
  /** Of each unit: with which decimal places values are kept, and with which ones shown. */
  readonly decimals: readonly number[];
  readonly shownDecimals: readonly number[];
  /** Which of the units people have chosen to see. */
  readonly shownUnit: number;
  readonly color: string;
}

/** Tells what a device has of any kind, whichever feature that belongs to. */
@Injectable({ providedIn: 'root' })
export class ResourceLists {
  private readonly loader = inject(Loader);
  private readonly translate = inject(TranslateService);

  /** All that the device has of a kind, or the one with this index; an empty list for what no feature gives. */
  of(device: QuarvDevice, name: ResourceKindName, index?: number): Observable<readonly ListedResource[]> {
    return defer(() => this.load(name)).pipe(
      switchMap((source) => (source ? this.list(device, source, index) : of([]))),
    );
  }

  /** The same without the users' own names, for which nobody is to wait: on a slow link all of them take a minute. */
  unnamed(device: QuarvDevice, name: ResourceKindName): Observable<readonly ListedResource[]> {
    return defer(() => this.load(name)).pipe(
      switchMap((source) =>
        (source ? source.resources(device).installed() : of([])).pipe(
          map((installed) => installed.map((one) => this.numbered(one, source?.noun))),
        ),
      ),
    );
  }

  private async load(name: ResourceKindName): Promise<ResourceSource | undefined> {
    const kind = resourcesOf(await import('@features/index')).find((kind) => kind.name === name);
    return kind && this.loader.load(kind);
  }

  private list(device: QuarvDevice, source: ResourceSource, index?: number): Observable<readonly ListedResource[]> {
    const { measuredBy = [] } = source;
    const resources = source.resources(device);
    const isKey = source.translateDescription?.(device);
    const listed = (one: Listed<Named>) =>
      resources.read(one, ['description', ...measuredBy]).pipe(
        map((record) => {
          const { description = '' } = record;
          return {
            ...this.numbered(one, source.noun),
            description: isKey && description ? this.translate.instant(description) : description,
            measured: source.measured?.(record, device),
          };
        }),
      );
    const isWanted = ({ resourceIndex }: Resource) => index === undefined || resourceIndex === index;
    return resources.installed().pipe(switchMap((installed) => inTurn(installed.filter(isWanted).map(listed))));
  }

  private numbered({ resourceIndex: index, name }: Listed<Named>, noun?: string): ListedResource {
    return { index, name: name ?? `${noun && this.translate.instant(noun)} ${index + 1}`, description: '' };
  }
}
