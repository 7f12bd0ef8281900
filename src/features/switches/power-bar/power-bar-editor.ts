import { computed, Injectable, signal } from '@angular/core';
import { form, schema } from '@angular/forms/signals';
import type { Observable } from 'rxjs';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { DeviceResources } from '@app/feature/device-resources';
import { shownIf, wholeNumber, within } from '@app/forms';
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
  private readonly commands = new DeviceResources(this.device, COMMANDS);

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
    super((device) => new DeviceResources(device, AVAILABLE));
    this.open();
  }

  /** Sends the chosen command and nothing else. */
  send(): Observable<true> {
    const { DPBNumberingOffset, DPBIniState } = this.program();
    return this.commands.write(this.program(), this.isNumbering() ? { DPBNumberingOffset } : { DPBIniState });
  }

  protected override saved(): void {
    super.saved();
    this.program.set(EMPTY_POWER_BARS);
  }
}
