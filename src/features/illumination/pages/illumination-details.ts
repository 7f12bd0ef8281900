import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Held } from '@app/feature/held';
import {
  ColorRow,
  HoursRow,
  NumberRow,
  PlanRows,
  ReadingRow,
  RowGroup,
  SelectRow,
  SettingsForm,
  TextRow,
  TimeRow,
  timeText,
  ToggleRow,
  WriteAccess,
  WritePermissionRequired,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { Navigation } from '@app/navigation/navigation';
import { LocaleDateFormatPipe } from '@app/services/locale-date-format.pipe';
import { LocaleNumberPipe } from '@app/services/locale-number.pipe';
import { TriangleColorPickerComponent } from '@app/widgets/triangle-color-picker';
import { isController, isLuminaire } from '@core/model/family';
import { MultichannelSetupTabsPage } from '@features/light-composition/pages';
import { IlluminationGauge } from '../illumination-gauge';
import { IlluminationTabsProvider } from '../illumination-tabs.provider';
import { shifted } from '../illumination-times';
import { getLightsourceShortNameKey, lightSources } from '../light-sources.provider';
import { moonColorTest } from '../light-tests';
import { IlluminationShiftModal, LightsourceSpectrumModal } from '../pages';

const COLUMNS = 'ILLUMINATION.VIEW_DETAILS.TABLE_ILLUMINATION_TIMES';
const UNIT = 'ILLUMINATION.VIEW_DETAILS.RADIATION_POWER_UNIT';
const NO_LIGHT_SOURCE = 255;

/** The usual LEDs. */
const PRESETS = '#206eea #0625a0 #f2fbfc #ff2911 #00ce4b #ce1400 #f2d815 #fafaf0 #5306a0 #f2fbff #2186d3 #7406a0'.split(
  ' ',
);

/** The day of a channel in numbers, and its settings. */
@Component({
  selector: 'app-illumination-details',
  imports: [
    ColorRow,
    Held,
    HoursRow,
    IlluminationGauge,
    IonButton,
    IonIcon,
    IonItem,
    IonToggle,
    NumberRow,
    PlanRows,
    ReadingRow,
    RowGroup,
    SelectRow,
    SettingsForm,
    TextRow,
    TimeRow,
    ToggleRow,
    TranslatePipe,
    TriangleColorPickerComponent,
    WritePermissionRequired,
  ],
  templateUrl: './illumination-details.html',
  styles: `
    :host {
      display: contents;
    }
    .copies {
      opacity: 0.3;
    }
    .moon {
      display: flex;
      justify-content: center;
      padding: var(--app-pad);
    }
  `,
})
export class IlluminationDetails {
  protected readonly tabs = inject(IlluminationTabsProvider);
  protected readonly form = this.tabs.details;
  protected readonly channel = this.tabs.copy;
  protected readonly access = inject(WriteAccess);
  private readonly modals = inject(Modals);
  private readonly navigation = inject(Navigation);
  private readonly times = inject(LocaleDateFormatPipe);
  private readonly translate = inject(TranslateService);
  private readonly numbers = inject(LocaleNumberPipe);

  protected readonly isController = isController(this.tabs.device);
  protected readonly presetColors = PRESETS;

  protected readonly columns = computed(() =>
    this.channel().Dimmable
      ? [`${COLUMNS}.TIME`, 'ILLUMINATION.VIEW_DETAILS.BRIGHTNESS']
      : [`${COLUMNS}.STARTTIME`, `${COLUMNS}.ENDTIME`],
  );
  protected readonly rows = computed(() => {
    const digits = isLuminaire(this.tabs.device) ? '1.1-1' : '1.0-1';
    return this.tabs
      .entries()
      .map(({ start, end, brightness }) => [
        this.time(start),
        end === undefined ? `${this.numbers.transform(brightness, digits)} %` : end === null ? '---' : this.time(end),
      ]);
  });

  protected readonly sources = computed(() => [
    { value: -1, text: 'ILLUMINATION.VIEW_DETAILS.DONT_COPY' },
    ...Array.from({ length: this.tabs.device.illuminationCount }, (_, index) => ({
      value: index,
      text: `${index + 1}`,
      disabled: index === this.channel().resourceIndex,
    })),
  ]);

  protected readonly powerUnits = [
    { value: false, text: `${UNIT}1` },
    { value: true, text: `${UNIT}2` },
  ];
  protected readonly powerUnit = computed(() =>
    this.channel().RadiationIsmWperW ? { text: `${UNIT}2`, decimals: 2 } : `${UNIT}1`,
  );
  private readonly known = lightSources();
  protected readonly lightSource = computed(() => this.known().find(({ ID }) => ID === this.channel().LightSourceID));
  protected readonly lightSources = computed(() => {
    const { LightSourceID: value } = this.channel();
    const choices = this.known().map(({ ID, name }) => {
      const key = getLightsourceShortNameKey(this.known(), ID);
      return { value: ID, text: key ? `${name} (${this.translate.instant(key)})` : name };
    });
    const isUnknown = value !== NO_LIGHT_SOURCE && !this.lightSource();
    return [{ value: NO_LIGHT_SOURCE, text: '---' }, ...(isUnknown ? [{ value, text: `${value}` }] : []), ...choices];
  });

  protected readonly testMoonlight = () => moonColorTest(this.tabs.device, () => this.channel().MoonColorWord ?? 0);

  protected async shiftAllTimes(): Promise<void> {
    const minutes = await this.modals.open(IlluminationShiftModal);
    if (minutes) this.tabs.setTimes(this.form, shifted(this.channel(), minutes));
  }

  /** The device keeps hundredths of a watt or whole lumens in the same place: the figures stay. */
  protected readonly changeRPUnit = (isWatts: boolean): Promise<boolean> => {
    const power = this.channel().RadiationPower ?? 0;
    this.form.RadiationPower().controlValue.set(isWatts ? power / 100 : Math.round(power * 100));
    return Promise.resolve(true);
  };

  protected showSpectrum(): void {
    void this.modals.open(LightsourceSpectrumModal, { lightSource: this.lightSource() });
  }

  protected goToMultichannelSetupPage(): void {
    void this.navigation.push(MultichannelSetupTabsPage);
  }

  private time(minutes: number): string {
    return this.times.transform(timeText(minutes), 'LT');
  }
}
