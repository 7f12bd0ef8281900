import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type ListedResource, type ResourceKindName, ResourceLists } from '@app/feature/resource-lists';
import type { Choice } from '@app/forms';
import { hasBusDevice } from '@core/model/device-abilities';
import { isLargeController } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { MXBDefs } from '@core/model/mxb-defs';
import { PRODUCT_IDS } from '@core/model/product-ids';
import type { QuarvDevice } from '@core/model/quarv-device';
import { forkJoin, map, type Observable, of } from 'rxjs';
import type { Offered } from './display-codes';

const { MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_KHWARDEN_ZE } = MXBDefs.DeviceTypes;

/** Small controllers that show their sensors too. */
const WITH_SENSORS: readonly (number | undefined)[] = [
  PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE,
  PRODUCT_IDS.PRODUCTID_MEDRIX_REZUREDE2,
];

/** The bits of the other items. */
const BITS = { LEVEL: 4, KHW: 12, PUMPGROUP1: 16, PUMPGROUP2: 17, MOONPHASE: 24, EHEIM: 25 } as const;
const FIRST_ION = 26;
/** Of these there are several. One beyond the count would share its bit with something else. */
const FLOW_SENSORS = { name: 'FLOWSENSOR', first: 0, count: 4 };
const STREAM_GROUPS = { name: 'STREAMGROUP', first: 16, count: 8 };

/** Finds what a controller's display can show, by the names that people know. */
@Injectable({ providedIn: 'root' })
export class DisplayItems {
  private readonly lists = inject(ResourceLists);
  private readonly translate = inject(TranslateService);

  offeredBy(device: QuarvDevice): Observable<Offered> {
    const isLarge = isLargeController(device);
    const showsSensors = isLarge || WITH_SENSORS.includes(device.productId);
    return forkJoin({
      illuminationList: this.named(device, 'illumination'),
      ...(showsSensors && { sensorsList: this.named(device, 'sensors') }),
      ...(isLarge && { dosingList: this.named(device, 'dosingPumps') }),
      miscList: isLarge ? this.others(device) : this.othersOfSmall(device),
    });
  }

  private named(device: QuarvDevice, kind: ResourceKindName): Observable<Choice<number>[]> {
    const choice = ({ index, name, description }: ListedResource) => ({
      value: index,
      text: description ? `${name} – ${description}` : name,
    });
    return this.lists.of(device, kind).pipe(map((all) => all.map(choice)));
  }

  private others(device: QuarvDevice): Observable<Choice<number>[]> {
    const ions = supports(device, 'display', 'viewIONWMinFirmware') ? this.lists.of(device, 'ionWarden') : of([]);
    const hasKhWarden = hasBusDevice(device, MXB_DEVICETYPE_KHWARDEN, MXB_DEVICETYPE_KHWARDEN_ZE);
    const hasEheim = !supports(device, 'display', 'withoutEheimMinFirmware');
    return forkJoin([ions, this.lists.of(device, 'flowSensors')]).pipe(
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
      .of(device, 'streamGroups')
      .pipe(map((groups) => [...this.counted(STREAM_GROUPS, groups), this.item('MOONPHASE')]));
  }

  private item(name: keyof typeof BITS): Choice<number> {
    return { value: BITS[name], text: `DISPLAY.MISC_OPTIONS.${name}` };
  }

  private counted({ name, first, count }: typeof FLOW_SENSORS, all: readonly ListedResource[]): Choice<number>[] {
    const noun: string = this.translate.instant(`DISPLAY.MISC_OPTIONS.${name}`);
    return all.slice(0, count).map(({ index }) => ({ value: first + index, text: `${noun} ${index + 1}` }));
  }
}
