/*
 * Gathers the choices for what a controller's display can show, as lists by kind. One way gives
 * them by number at once, the other by the names that people gave, kind after kind. The values of
 * lamps, sensors and pumps are their resource indices, while those of the other items are bit
 * numbers, which the display's masks store. Which kinds and items appear depends on the device's
 * family, firmware and bus.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type ListedResource, type ResourceKindName, ResourceLists } from '@app/feature/resource-lists';
import type { Choice } from '@app/forms';
import { hasBusDevice, isRezurede } from '@core/model/device-abilities';
import { isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { MXBDefs } from '@core/model/mxb-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concat, forkJoin, map, type Observable, of, scan } from 'rxjs';
import type { ItemKind, Offered } from './display-codes';

const { MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_KHWARDEN_ZE } = MXBDefs.DeviceTypes;

/** The bits of the other items. */
const BITS = { LEVEL: 4, KHW: 12, PUMPGROUP1: 16, PUMPGROUP2: 17, MOONPHASE: 24, EHEIM: 25 } as const;
/**
 * The first ION Warden has bit 26, the next one 27, and so on by index.
 */
const FIRST_ION = 26;
/** Of these there are several. One beyond the count would share its bit with something else. */
const FLOW_SENSORS = { name: 'FLOWSENSOR', first: 0, count: 4 };
/**
 * These bits overlap with those of the pump groups: 16 is the first stream group on a small
 * controller and the first pump group on a large one. That works because no device is offered
 * both.
 */
const STREAM_GROUPS = { name: 'STREAMGROUP', first: 16, count: 8 };

type NamedKind = readonly [kind: ItemKind, name: ResourceKindName];

/** What people can name. Small controllers show no pumps, and only some of them sensors. */
const namedKinds = (device: QuarvDevice): readonly NamedKind[] => [
  ['illuminationList', 'illumination'],
  ...(isLargeController(device) || isRezurede(device) ? [['sensorsList', 'sensors'] as const] : []),
  ...(isLargeController(device) ? [['dosingList', 'dosingPumps'] as const] : []),
];

/**
 * The value stays the resource index, whatever the text: a description is only appended to the
 * name, and only if it isn't empty.
 */
const choicesOf = (all: readonly ListedResource[]): Choice<number>[] =>
  all.map(({ index, name, description }) => ({
    value: index,
    text: description ? `${name} – ${description}` : name,
  }));

/** Finds what a controller's display can show. */
@Injectable({ providedIn: 'root' })
export class DisplayItems {
  private readonly lists = inject(ResourceLists);
  private readonly translate = inject(TranslateService);

  /** By their kinds and numbers, which stand at once. */
  offeredBy(device: QuarvDevice): Observable<Offered> {
    // Kinds that the device doesn't show get no key at all, which readers of the result can tell
    // from an empty list.
    const numbered = namedKinds(device).map(
      ([kind, name]) => [kind, this.lists.unnamed(device, name).pipe(map(choicesOf))] as const,
    );
    const others = isLargeController(device) ? this.others(device) : this.othersOfSmall(device);
    // Emits once, when all the lists are there.
    return forkJoin({ ...Object.fromEntries(numbered), miscList: others });
  }

  /** By the names that people gave them, one kind after the other: on a slow link that takes a minute. */
  namedBy(device: QuarvDevice): Observable<Offered> {
    // concat starts a kind only when the one before is complete, and scan adds it to those already
    // named, so each emission holds all kinds so far. The other items are never among them.
    return concat(
      ...namedKinds(device).map(([kind, name]) =>
        this.lists.of(device, name).pipe(map((all): Offered => ({ [kind]: choicesOf(all) }))),
      ),
    ).pipe(scan((named, more) => ({ ...named, ...more })));
  }

  private others(device: QuarvDevice): Observable<Choice<number>[]> {
    // An empty list and not an empty stream: forkJoin would otherwise complete without giving any
    // choices.
    const ions = supports(device, 'display', 'viewIONWMinFirmware') ? this.lists.unnamed(device, 'ionWarden') : of([]);
    const hasKhWarden = hasBusDevice(device, MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_KHWARDEN_ZE);
    // This firmware limit tells from when on the item is gone, hence the negation.
    const hasEheim = !supports(device, 'display', 'withoutEheimMinFirmware');
    // The order of this list matters beyond the screen: ControllerDisplay sorts the chosen items
    // by it.
    return forkJoin([ions, this.lists.unnamed(device, 'flowSensors')]).pipe(
      map(([ions, flowSensors]) => [
        this.item('LEVEL'),
        ...(hasKhWarden ? [this.item('KHW')] : []),
        ...ions.map(({ index, name }) => ({ value: FIRST_ION + index, text: `ION Warden: ${name}` })),
        ...this.counted(FLOW_SENSORS, flowSensors),
        this.item('PUMPGROUP1'),
        this.item('PUMPGROUP2'),
        this.item('MOONPHASE'),
        ...(hasEheim ? [this.item('EHEIM')] : []),
      ]),
    );
  }

  private othersOfSmall(device: QuarvDevice): Observable<Choice<number>[]> {
    return this.lists
      .unnamed(device, 'streamGroups')
      .pipe(map((groups) => [...this.counted(STREAM_GROUPS, groups), this.item('MOONPHASE')]));
  }

  /**
   * The text is left as a translation key, unlike in counted(), where a number has to follow the
   * translated noun.
   */
  private item(name: keyof typeof BITS): Choice<number> {
    return { value: BITS[name], text: `DISPLAY.MISC_OPTIONS.${name}` };
  }

  /**
   * Takes at most as many as there are bits. For stream groups, index 2 becomes bit 18 and gets
   * the number 3 in its text.
   */
  private counted({ name, first, count }: typeof FLOW_SENSORS, all: readonly ListedResource[]): Choice<number>[] {
    const noun: string = this.translate.instant(`DISPLAY.MISC_OPTIONS.${name}`);
    return all.slice(0, count).map(({ index }) => ({ value: first + index, text: `${noun} ${index + 1}` }));
  }
}
