import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { pulseOutline } from 'ionicons/icons';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { readBeside } from '@app/feature/read-beside';
import { RecordList } from '@app/feature/record-list';
import type { SwitchFunction } from '@app/feature/switch-functions';
import { WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { SettingsProvider } from '@app/services/settings';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { supports } from '@core/model/limits/supports';
import { getInterfaceFunctions, sourceOf } from '../interface-functions';
import { oneToTenVInterfacesOf } from '../one-to-ten-v.provider';
import { OneToTenVInterfaceDetailsPage, ProgramOneToTenVInterfaceDeviceWizardModal } from '../pages';

addIcons({ pulseOutline });

/** The 1-10V interfaces of a controller, each with what drives it and its voltage. */
@Component({
  selector: 'app-1to10v-interfaces',
  imports: [
    IonButton,
    IonFooter,
    IonToolbar,
    ListContent,
    ListPagesBar,
    ListRow,
    LocaleNumberPipe,
    PageHeader,
    TranslatePipe,
    WritePermissionRequired,
  ],
  templateUrl: './one-to-ten-v-interfaces.html',
})
export class OneToTenVInterfacesPage {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly settings = inject(SettingsProvider).allSettings;
  protected readonly list = new RecordList(oneToTenVInterfacesOf, {
    details: OneToTenVInterfaceDetailsPage,
    pageSize: 8,
  });
  protected readonly functions = readBeside<readonly SwitchFunction[] | undefined>(
    getInterfaceFunctions(this.device),
    undefined,
  );
  protected readonly sourceOf = sourceOf;
  protected readonly mayProgram = computed(
    () => this.settings().ExpertMode && supports(this.device, 'oneToTenVInterfaces', 'programDeviceMinFirmware'),
  );

  protected programDevice(): void {
    void this.modals.open(ProgramOneToTenVInterfaceDeviceWizardModal);
  }
}
