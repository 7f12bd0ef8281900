import { computed, inject, Injectable, signal } from '@angular/core';
import { form, schema } from '@angular/forms/signals';
import { EMPTY, type Observable } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { readRecord, writeRecord } from '@app/feature/records';
import { shownIf, wholeNumber, within } from '@app/forms';
import { CURRENT_DEVICE } from '@app/services/current-device';
import type { MaxAge } from '@core/link/quarv-device-provider';
import { AVAILABLE, COMMANDS, type DigitalPowerbarPara, EMPTY_POWER_BARS } from './power-bar-codes';

/** What can be programmed into a power bar. */
export enum PowerBarCommand {
  SETDIGPBNUMBERING,
  /** For a device with four outputs. */
  SETDPNUMBERING,
  SETDIGPBINISTATE,
}

/** The sockets of a controller's first group, among which the numbers of a device have to fit. */
const S14_MAX = 24;
/** The last socket of a device, counted from its first one. */
const PB_MAXOFFSET = 5;
const DP_MAXOFFSET = 3;

/** The power bars of a controller, and the command that is being put together for one. */
@Injectable()
export class PowerBarEditor extends DeviceRecordEditor<DigitalPowerbarPara> {
  private readonly device = inject(CURRENT_DEVICE).get();

  readonly available = this.formFor(schema(() => undefined));
  readonly option = signal<{ command: PowerBarCommand | null }>({ command: null });
  private readonly command = computed(() => this.option().command);
  readonly isNumbering = computed(() => this.command() !== PowerBarCommand.SETDIGPBINISTATE);

  readonly program = signal(EMPTY_POWER_BARS);
  readonly config = form(
    this.program,
    schema<DigitalPowerbarPara>((row) => {
      within(row.DPBNumberingOffset, () => ({
        min: 1,
        max: S14_MAX - (this.command() === PowerBarCommand.SETDIGPBNUMBERING ? PB_MAXOFFSET : DP_MAXOFFSET),
      }));
      wholeNumber(row.DPBNumberingOffset);
      shownIf(row, () => this.isNumbering(), [row.DPBNumberingOffset]);
    }),
  );

  constructor() {
    super(EMPTY_POWER_BARS);
    this.ReadPage();
  }

  /** Sends the chosen command and nothing else. */
  send(): Observable<true> {
    const { DPBNumberingOffset, DPBIniState } = this.program();
    return this.write(this.program(), this.isNumbering() ? { DPBNumberingOffset } : { DPBIniState });
  }

  protected override load(record: DigitalPowerbarPara): void {
    super.load(record);
    this.program.set(EMPTY_POWER_BARS);
  }

  protected override read(maxAge: MaxAge): Observable<DigitalPowerbarPara> {
    return this.device ? readRecord(this.device, [AVAILABLE], 0, EMPTY_POWER_BARS, maxAge) : EMPTY;
  }

  protected override write(record: DigitalPowerbarPara, changes: Partial<DigitalPowerbarPara>): Observable<true> {
    return this.device ? writeRecord(this.device, [AVAILABLE, ...COMMANDS], 0, record, changes) : EMPTY;
  }
}
