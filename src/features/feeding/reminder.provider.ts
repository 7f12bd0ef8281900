import { all, type Resource } from '@app/feature/bound-rows';
import { fieldsOf } from '@app/feature/code-row';
import { type Age, DeviceResources, type Extent, type Listed, type Table } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import { NotReadError } from '@core/link/errors';
import { bitsOf } from '@core/model/bits';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { QuarvDevice } from '@core/model/quarv-device';
import { readParameters } from '@core/model/read-parameters';
import { exhaustMap, filter, map, type Observable, of, switchMap } from 'rxjs';
import { REMINDERS, type ReminderPara, tellsDue } from './reminder-codes';

/** Of a free place nobody needs the text, and each takes a message. */
class Reminders extends DeviceResources<ReminderPara> {
  private readonly plans = new DeviceResources(this.device, {
    ...REMINDERS,
    rows: REMINDERS.rows.filter((row) => !fieldsOf(row).includes('text')),
  });

  override read(one: Listed<ReminderPara>, extent: Extent, age?: Age): Observable<ReminderPara> {
    if (extent !== 'all') return super.read(one, extent, age);
    return this.plans
      .read(one, extent, age)
      .pipe(switchMap((plan) => (plan.nextDate === null ? of(plan) : super.read(plan, ['text'], age))));
  }
}

export const remindersOf = (device: QuarvDevice) => new Reminders(device, REMINDERS);

interface Named extends Resource {
  readonly description: string;
}

const NAMES: Table<Named> = {
  count: 'reminderCount',
  empty: { resourceIndex: 0, description: '' },
  rows: [{ code: 'MEM1_TEXT01', at: 'reminderResourceInfo', field: 'description' }],
};

/** For lists of other features. */
export const listedReminders: ResourceSource<Named> = {
  resources: (device) => new DeviceResources(device, NAMES),
  noun: 'REMINDER.REMINDER',
};

/** The device's date, in days since 2000-01-01. It may be another one than the phone's, and a new one each midnight. */
export const readToday = (device: QuarvDevice): Observable<number> =>
  readParameters(device, { date: 'DATE' }, 'fresh').pipe(
    map(({ date }) => {
      if (date?.dataUnsigned === undefined) throw new NotReadError('DATE');
      return date.dataUnsigned;
    }),
  );

const ALERT_PERIOD = 10_000;

/** The reminders that are due, for as long as one listens; none where the firmware doesn't tell them. */
export function followDueReminders(device: QuarvDevice): Observable<readonly ReminderPara[]> {
  if (!tellsDue(device)) return of([]);
  const reminders = remindersOf(device);
  const code = codeOfParameter(device.family, 'REMINDERMASK');
  return device.activityStates
    .registerCodes(() => [{ code }], ALERT_PERIOD)
    .pipe(
      // Silence ends no reminder.
      filter(({ isSilent }) => !isSilent),
      exhaustMap(({ data = 0 }) => {
        const due = bitsOf(data).filter((index) => index < device.reminderCount);
        return all(due.map((resourceIndex) => reminders.read({ resourceIndex }, ['text'])));
      }),
    );
}
