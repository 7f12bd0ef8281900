import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, required, schema, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import {
  type Choice,
  countedChoices,
  limitsOf,
  minutesOf,
  NumberRow,
  RowGroup,
  SelectRow,
  shownIf,
  TimeRow,
  timeText,
  wholeNumber,
  within,
} from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { DEFAULT_MODES, VORTECH_PUMPCOUNT, type VTControllerPumpInterval } from '../external-pump-model';
import { MEDRIX_CONTROLLED, modeOf, needs, plainMode, readMode, VT_MODES, writeMode } from '../pump-modes';
import { keyOfDefault, pumpTexts } from '../pump-texts';

const TEXTS = 'VORTECH_CONTROLLER.VIEW_DETAILS.MODAL_ADD_EDIT';
const NOON = 12 * 60;
const NEW_INTERVAL: VTControllerPumpInterval = { Start: NOON, End: NOON, ModeAndData: plainMode(0) };
/** What a pump does that hears nothing from the controller: it can't follow that. */
const FALLBACK = 13;

/** Adds an interval to a pump's day, or edits or deletes one; also edits what the pump does otherwise, which has no times. */
@Component({
  selector: 'app-vt-controller-interval-modal',
  imports: [ModalFrame, NumberRow, RowGroup, SelectRow, TimeRow, TranslatePipe],
  template: `
    <app-modal-frame
      [typing]="!interval()"
      [action]="interval() ? 'SHARED.BUTTONS.APPLY' : 'SHARED.BUTTONS.ADD'"
      [heading]="heading() | translate"
      [ready]="ready()"
      (done)="modals.close(edited())"
      [deletion]="interval() && !defaultMode() ? question : undefined"
      (deleted)="modals.close('deleted')"
    >
      <div class="page">
        <app-row-group>
          <app-select-row
            label="VORTECH_CONTROLLER.VIEW_DETAILS.MODAL_ADD_EDIT.MODE"
            [field]="form.data.Mode"
            [choices]="modes()"
            [mayChange]="beginAnew"
          />
          <app-number-row
            label="VORTECH_CONTROLLER.VIEW_DETAILS.MODAL_ADD_EDIT.MAXSPEED"
            [unit]="'/ ' + limits.maxspeedMax"
            [field]="form.data.Maxspeed"
          />
          <app-number-row
            label="VORTECH_CONTROLLER.VIEW_DETAILS.MODAL_ADD_EDIT.MDPUMPCHANNEL"
            [field]="form.data.MedrixPumpchannel"
          />
          <app-select-row
            label="VORTECH_CONTROLLER.VIEW_DETAILS.MODAL_ADD_EDIT.MASTERPUMP"
            [field]="form.data.Masterpump"
            [choices]="masterpumps()"
          />
          <app-number-row
            label="VORTECH_CONTROLLER.VIEW_DETAILS.MODAL_ADD_EDIT.PULSEPERIOD"
            unit="s"
            [field]="form.data.Pulseperiod"
          />
        </app-row-group>
        <app-row-group class="times">
          <app-time-row label="VORTECH_CONTROLLER.VIEW_DETAILS.TABLE_INTERVALS.STARTTIME" [field]="form.start" />
          <app-time-row label="VORTECH_CONTROLLER.VIEW_DETAILS.TABLE_INTERVALS.ENDTIME" [field]="form.end" />
        </app-row-group>
      </div>
    </app-modal-frame>
  `,
  styles: `
    .times {
      margin-top: var(--app-gap);
    }
  `,
  host: { class: 'sheet' },
})
export class VtControllerIntervalModalPage {
  declare readonly result?: VTControllerPumpInterval | 'deleted';
  /** None for a new one. */
  readonly interval = input<VTControllerPumpInterval>();
  /** That to which it belongs. */
  readonly pump = input(0);
  /** The number of what a pump does outside its intervals. */
  readonly defaultMode = input<number>();

  protected readonly modals = inject(Modals);
  private readonly texts = pumpTexts();
  /** No speed is told in percent: so people see of how many. */
  protected readonly limits = getValidationParas(inject(DEVICE)).vtController;

  protected readonly heading = computed(() => {
    const mode = DEFAULT_MODES.find(({ number }) => number === this.defaultMode());
    if (mode) return keyOfDefault(mode);
    return `${TEXTS}.${this.interval() ? 'TITLE_EDIT' : 'TITLE_ADD'}`;
  });
  protected readonly question = { title: `${TEXTS}.CONFIRM_DELETE.TITLE`, message: `${TEXTS}.CONFIRM_DELETE.MESSAGE` };

  private readonly before = computed(() => this.interval() ?? NEW_INTERVAL);
  private readonly edit = linkedSignal(() => {
    const { Start, End, ModeAndData } = this.before();
    return { start: timeText(Start), end: timeText(End), data: readMode(ModeAndData) };
  });

  /** One that the app doesn't know stays until people choose another. */
  protected readonly modes = computed((): Choice<number>[] => {
    const offered = VT_MODES.map(({ value }) => value).filter(
      (value) => value !== MEDRIX_CONTROLLED || this.defaultMode() !== FALLBACK,
    );
    const before = modeOf(this.before().ModeAndData);
    const all = offered.includes(before) ? offered : [before, ...offered];
    return all.map((value) => ({ value, text: this.texts.mode(value), disabled: !offered.includes(value) }));
  });
  /** All but the pump itself. */
  protected readonly masterpumps = computed(() =>
    countedChoices(Array.from({ length: VORTECH_PUMPCOUNT }, (_, pump) => pump))
      .filter(({ value }) => value !== this.pump())
      .map(({ value, text }) => ({ value: value + 1, text })),
  );

  protected readonly form = form(
    this.edit,
    schema((edit) => {
      const { data } = edit;
      required(edit.start);
      required(edit.end);
      shownIf(edit, () => !this.defaultMode(), [edit.start, edit.end]);

      within(data.Maxspeed, () => limitsOf(this.limits, 'maxspeed'));
      within(data.MedrixPumpchannel, () => limitsOf(this.limits, 'mdpumpchannel'));
      for (const number of [data.Maxspeed, data.MedrixPumpchannel]) wholeNumber(number);
      within(data.Pulseperiod, () => this.periodLimits());
      validate(data.Masterpump, ({ value }) =>
        this.masterpumps().some((choice) => choice.value === value()) ? undefined : { kind: 'choice' },
      );
      for (const field of ['Maxspeed', 'MedrixPumpchannel', 'Masterpump', 'Pulseperiod'] as const)
        shownIf(data, ({ Mode }) => needs(Mode, field), [data[field]]);
    }),
  );

  /** What the pump controller holds may be odd. It goes back as it is, unless people change it. */
  private readonly keepsMode = computed(() => !!this.interval() && !this.form.data().dirty());
  protected readonly ready = computed(
    () =>
      this.form().dirty() &&
      this.form.start().valid() &&
      this.form.end().valid() &&
      (this.keepsMode() || this.form.data().valid()),
  );

  /** A mode begins without what was set for another one. */
  protected readonly beginAnew = (mode: number): Promise<boolean> => {
    const isNew = mode !== this.edit().data.Mode;
    if (isNew) this.form.data().controlValue.set(readMode(plainMode(mode)));
    return Promise.resolve(isNew);
  };

  protected edited(): VTControllerPumpInterval {
    const { start, end, data } = this.edit();
    const ModeAndData = this.keepsMode() ? this.before().ModeAndData : writeMode(data);
    return { Start: minutesOf(start), End: minutesOf(end), ModeAndData };
  }

  private periodLimits() {
    const { pulseperiodMin, pulseperiodMax, pulseperiodStep } = this.limits;
    const { Mode } = this.edit().data;
    return { min: pulseperiodMin[Mode] ?? 0, max: pulseperiodMax[Mode] ?? 0, step: pulseperiodStep[Mode] };
  }
}
