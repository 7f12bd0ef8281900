import type { Resource } from '@app/feature/bound-rows';
import type { Table } from '@app/feature/device-resources';
import type { Choice, Limits } from '@app/forms';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';

/** How a kind of bus device is set up: the codes of its record, and the rows in which people edit it. */
export interface ConfigForm<R extends Resource = ConfigRecord> {
  readonly table: Table<R>;
  readonly groups: readonly ConfigGroup<R>[];
  /** The record with what else has to change in it, once people have left the row of this field. */
  settle?(record: R, field: string): R;
}

/** The form of a device on the bus, with the limits of the controller. */
export type FormMaker = (paras: ValidationParas, on: MXBDeviceInfo) => ConfigForm;

/** Whoever shows a form knows the fields of its record by the rows alone. */
export const configForm = <R extends Resource>(form: ConfigForm<R>): ConfigForm => form as unknown as ConfigForm;

/** What the device hasn't told is null. */
export type ConfigRecord = Resource & Readonly<Record<string, number | boolean | null>>;

export interface ConfigGroup<R extends Resource = ConfigRecord> {
  readonly heading?: string;
  /** A number behind the heading, as of a pump. */
  count?(record: R): number | null;
  readonly rows: readonly ConfigRow<R>[];
  /** Said below the rows. */
  readonly note?: string;
}

export interface ConfigRow<R extends Resource = ConfigRecord> {
  /** Without `as` it is typed. */
  readonly as?: 'toggle' | 'select' | 'choices' | 'slider';
  readonly field: keyof R & string;
  readonly label: string;
  /** A number behind the label, as of a socket. */
  readonly count?: number;
  readonly choices?: readonly Choice<number>[];
  limits?(record: R): Limits;
  shownIf?(record: R): boolean;
  /** It can't be changed, whatever the device tells. */
  readonly isFixed?: boolean;
}

/** A parameter that a device on the bus has in common with others, by its number. */
export const standard = (plus: number) => ({ code: 'MXB_STANDARDCODES_START', plus }) as const;
/** One that only devices of its kind have: another kind may mean something else by the number. */
export const special = (plus: number) => ({ code: 'MXB_SPECIALCODES_START', plus }) as const;
