import { Component, computed, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonRadio } from '@ionic/angular/ion-radio';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { arrowBack, arrowDown, arrowForward, arrowUp, checkmark, close } from 'ionicons/icons';
import { RecordList } from '@app/feature/record-list';
import { WritePermissionRequired } from '@app/forms';
import { PageHeader } from '@app/widgets/page-header';
import { CalibrationChoice } from '../calibration-choice';
import { type KeyDrop, newDrops, nextDrops } from '../key-drops';
import { touchKeysOf } from '../touch-key.provider';

addIcons({ arrowBack, arrowDown, arrowForward, arrowUp, checkmark, close });

/** In the order of the rows. */
const KEYS = [
  { index: 5, icon: 'arrow-back', name: 'LEFT' },
  { index: 4, icon: 'arrow-up', name: 'UP' },
  { index: 2, icon: 'arrow-forward', name: 'RIGHT' },
  { index: 0, icon: 'arrow-down', name: 'DOWN' },
  { index: 1, icon: 'close', name: 'CANCEL' },
  { index: 3, icon: 'checkmark', name: 'CONFIRM' },
] as const;

/** What the touch keys of a device measure, and by which calibration it judges that. */
@Component({
  selector: 'app-cap-touch-calibration',
  imports: [
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonRadio,
    IonRadioGroup,
    PageHeader,
    TranslatePipe,
    WritePermissionRequired,
  ],
  providers: [CalibrationChoice],
  templateUrl: './cap-touch-calibration.html',
  styleUrl: './cap-touch-calibration.css',
})
export class CapTouchCalibrationPage {
  protected readonly calibration = inject(CalibrationChoice);
  private readonly keys = new RecordList(touchKeysOf);
  private readonly values = computed(() => this.keys.records().map(({ value }) => value));
  private readonly drops = linkedSignal<readonly (number | null)[], readonly KeyDrop[]>({
    source: this.values,
    computation: (values, before) => nextDrops(before?.value ?? [], values),
  });

  protected readonly columns = ['NOW', 'DROP', 'SMALLEST', 'LARGEST', 'CALIBRATED'];
  protected readonly rows = computed(() => {
    const [records, drops] = [this.keys.records(), this.drops()];
    return KEYS.map(({ index, icon, name }) => {
      const place = records.findIndex(({ resourceIndex }) => resourceIndex === index);
      const [record, drop] = [records[place], drops[place]];
      const figures = [record?.value, drop?.now, drop?.smallest, drop?.largest, record?.calibration];
      return { icon, name, figures: figures.map((figure) => figure ?? '---') };
    });
  });
  protected readonly modes = [
    { isOwn: false, text: 'EXTRAS.CAPTOUCH.CALIBRATION_STANDARD' },
    { isOwn: true, text: 'EXTRAS.CAPTOUCH.CALIBRATION_OWN' },
  ];

  protected resetValuesMinMax(): void {
    this.drops.set(newDrops(this.values()));
  }
}
