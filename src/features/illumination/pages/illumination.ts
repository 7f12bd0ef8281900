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
import { illuminationOf } from '../illumination.provider';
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
  protected readonly list = new RecordList(illuminationOf(this.device), {
    details: IlluminationTabsPage,
    pageSize: this.lirraColorNames ? undefined : 8,
  });
}
