import type { Resource } from '@app/feature/bound-rows';

/** What a maintenance can set to so many percent, beside sockets. The last ones are the channels of a luminaire. */
export type Dimmed = 'interface' | 'light' | 'busLight' | 'channel';

type Outputs<Kind extends string, Value> = Readonly<
  Record<`${Kind}Used${number}`, boolean> & Record<`${Kind}${number}`, Value>
>;

/**
 * One of a device's maintenances. What it does to an output has fields of its own, counted from 0, so that each is saved alone:
 * `socketUsed3` tells whether it switches the fourth socket at all, `socket3` whether that is on meanwhile. What the device hasn't
 * told isn't there.
 */
export interface MaintenancePara extends Resource, Outputs<'socket', boolean>, Outputs<Dimmed, number | null> {
  /** Minutes; 0 for one that isn't used. */
  readonly duration: number | null;
  readonly description: string;
  /** A power cut starts it too. */
  readonly ActivatedDuringPowercut: boolean | null;
  /** How it ends when the power is back: 0 at once, 1 by hand, 2 after so many minutes. */
  readonly PowercutMode: number | null;
  readonly PowercutTimeout: number | null;
}

/** What a maintenance does right now. */
export interface MaintenanceState extends Resource {
  readonly active: boolean | null;
  /** Whole minutes, cut: 0 while the last one runs. */
  readonly remainingTime: number | null;
  /** The tank has no power, whether or not that concerns the maintenance. */
  readonly isLineCut: boolean | null;
  readonly ActivatedDuringPowercut: boolean | null;
  readonly PowercutMode: number | null;
}
