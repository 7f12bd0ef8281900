import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { DEVICE } from '@app/services/current-device';
import { ListCard } from '@app/widgets/list-card';
import { PageHeader } from '@app/widgets/page-header';
import { isLuminaire } from '@core/model/family';
import { IlluminationGauge } from '../illumination-gauge';
import type { IlluminationChannelPara } from '../illumination-model';
import { illuminationOf } from '../illumination.provider';
import { getLightsourceShortNameKey, lightSources } from '../light-sources.provider';
import { IlluminationTabsPage } from '../pages';

/** The illumination channels and how bright they are. */
@Component({
  selector: 'app-illumination',
  imports: [IlluminationGauge, ListCard, ListContent, ListPagesBar, PageHeader, TranslatePipe],
  templateUrl: './illumination.html',
})
export class IlluminationPage {
  private readonly device = inject(DEVICE);
  /** The channels are named after their colours. */
  protected readonly lirraColorNames = isLuminaire(this.device);
  private readonly lightSources = lightSources();
  protected readonly list = new RecordList(illuminationOf, {
    details: IlluminationTabsPage,
    pageSize: this.lirraColorNames ? undefined : 8,
  });

  /** The key of the colour in which a channel shines; on a controller that of its light source. */
  protected colourOf({ description, LightSourceID }: IlluminationChannelPara): string {
    return this.lirraColorNames ? description : getLightsourceShortNameKey(this.lightSources(), LightSourceID);
  }
}
