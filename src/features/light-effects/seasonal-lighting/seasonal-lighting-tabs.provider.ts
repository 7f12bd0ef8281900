import { computed, inject, Injectable } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import type { Told } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { PlannedEffect } from '../code-plan';
import { SeasonalLightingTimeModal } from '../pages';
import { byDay, type SeasonalLightingPoint } from './season';
import { SEASONAL_LIGHTING, type SeasonalLightingPara, SEASONS } from './seasonal-lighting-codes';

type Tab = FieldTree<Told<SeasonalLightingPara>>;

/** The year that the settings tab and the chart tab edit. Each hands over its own form, which gets the mark of the change. */
@Injectable()
export class SeasonalLightingTabsProvider extends DeviceRecordEditor<SeasonalLightingPara> {
  private readonly modals = inject(Modals);

  readonly details = this.formOfTold(() => undefined);
  readonly chart = this.formOfTold(() => undefined);

  readonly points = computed(() => this.copy().seasonalLightingPoints);
  readonly isFull = computed(() => (this.points()?.length ?? 0) >= SEASONS.most);

  constructor() {
    super((device) => new PlannedEffect(device, SEASONAL_LIGHTING, SEASONS));
  }

  /** Asks for a point: in place of the one at this place, or to add it; then one may be proposed. */
  async editPoint(tab: Tab, place?: number, proposed?: SeasonalLightingPoint): Promise<void> {
    const points = this.points() ?? [];
    const isNew = place === undefined;
    const others = points.filter((_, index) => index !== place).map(({ day }) => day);
    const point = isNew ? proposed : points[place];
    const changed = await this.modals.open(SeasonalLightingTimeModal, { isNew, point, taken: others });
    if (changed) this.setPoints(tab, points.toSpliced(place ?? points.length, isNew ? 0 : 1, ...changed));
  }

  setPoints(tab: Tab, points: readonly SeasonalLightingPoint[]): void {
    tab.seasonalLightingPoints().controlValue.set(points.toSorted(byDay));
  }
}
