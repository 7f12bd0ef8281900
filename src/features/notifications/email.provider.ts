import { all, hasParameter, type Resource } from '@app/feature/bound-rows';
import { commandTo } from '@app/feature/command-to';
import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import { changedFields } from '@app/forms/changed-fields';
import { NotSavedError } from '@core/link/errors';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concat, defer, forkJoin, last, map, type Observable, of, switchMap, throwError } from 'rxjs';
import { ACCOUNT, EMAILS, HEADS, RESTS } from './email-codes';
import { type EMailPara, type EmailSettingsPara, EMPTY_EMAIL, isFree } from './email-model';

/** Other phones have filled all places meanwhile. */
export class NoPlaceError extends NotSavedError {}

const DELETED: Partial<EmailSettingsPara> = { recipient: '', conditionSource: 0, conditionTrigger: 0 };

/**
 * The e-mails that a controller sends by itself, and its account for them. Several phones may edit them at once, so that a save looks
 * first what a place holds by then.
 */
class EMailNotifications extends DeviceResources<EMailPara> {
  private readonly emails = new DeviceResources(this.device, EMAILS);
  private readonly heads = new DeviceResources(this.device, HEADS);
  private readonly rests = new DeviceResources(this.device, RESTS);

  constructor(device: QuarvDevice) {
    super(device, ACCOUNT);
  }

  override read(one: Listed<EMailPara>, extent: Extent, age?: Age): Observable<EMailPara> {
    const emails = this.emails
      .installed()
      .pipe(switchMap((places) => all(places.map((place) => this.readPlace(place, age)))));
    return forkJoin([super.read(one, extent, age), emails]).pipe(
      map(([account, emailSettings]) => ({ ...account, emailSettings })),
    );
  }

  override write(record: EMailPara, changes: Partial<EMailPara>): Observable<true> {
    const { emailSettings = record.emailSettings, ...account } = changes;
    const changed = emailSettings
      .map((email, i) => ({ email, before: record.emailSettings[i]! }))
      .filter(({ email, before }) => !isEqual(email, before));
    const free = emailSettings.filter(isFree).map(({ resourceIndex }) => resourceIndex);
    return concat(
      super.write(record, account),
      this.applyAccount(),
      // These make room for the others.
      ...changed.filter(({ email }) => isFree(email)).map(({ before }) => this.delete(before)),
      ...changed.filter(({ email }) => !isFree(email)).map(({ email, before }) => this.change(before, email, free)),
    ).pipe(last());
  }

  private applyAccount(): Observable<true> {
    if (!hasParameter(this.device, 'UPDATEEMAILSETTINGS')) return of(true);
    return commandTo(this.device, { code: 'UPDATEEMAILSETTINGS' }, 0, 0, 'repeat');
  }

  /** What was left behind in a free place is nothing to anybody. */
  private readPlace({ resourceIndex }: Resource, age?: Age): Observable<EmailSettingsPara> {
    return this.heads
      .read({ resourceIndex }, 'all', age)
      .pipe(
        switchMap((head) => (isFree(head) ? of({ ...EMPTY_EMAIL, resourceIndex }) : this.rests.read(head, 'all', age))),
      );
  }

  private delete(email: EmailSettingsPara): Observable<true> {
    return this.headNow(email).pipe(
      switchMap((now) => (isOneOf([email], now) ? this.emails.write(email, DELETED) : of(true as const))),
    );
  }

  /** An e-mail that another phone has deleted or replaced meanwhile is saved as a new one. */
  private change(before: EmailSettingsPara, email: EmailSettingsPara, free: readonly number[]): Observable<true> {
    const add = defer(() => this.add(email, [email.resourceIndex, ...free]));
    if (isFree(before)) return add;
    return this.headNow(email).pipe(
      // A save that was begun before may have brought a part of it.
      switchMap((now) =>
        isOneOf([before, email], now) ? this.emails.write(email, changedFields(before, email)) : add,
      ),
    );
  }

  /** Takes the first place that is free by now, unless the e-mail is there already since a save whose answer was lost. */
  private add(email: EmailSettingsPara, [resourceIndex, ...others]: readonly number[]): Observable<true> {
    if (resourceIndex === undefined) return throwError(() => new NoPlaceError());
    const placed = { ...email, resourceIndex };
    return this.readPlace(placed, 'now').pipe(
      switchMap((now) => {
        if (isFree(now)) return this.emails.write(placed, placed);
        return isEqual(now, placed) ? of(true as const) : this.add(email, others);
      }),
    );
  }

  private headNow({ resourceIndex }: Resource): Observable<EmailSettingsPara> {
    return this.heads.read({ resourceIndex }, 'all', 'now');
  }
}

const isEqual = (one: EmailSettingsPara, other: EmailSettingsPara): boolean =>
  !Object.keys(changedFields(one, other)).length;

/** People know an e-mail by its recipient and subject. */
const isOneOf = (known: readonly EmailSettingsPara[], { recipient, subject }: EmailSettingsPara): boolean =>
  known.some((email) => email.recipient === recipient) && known.some((email) => email.subject === subject);

export const emailNotificationsOf = (device: QuarvDevice) => new EMailNotifications(device);

export const canSendTestEMail = (device: QuarvDevice): boolean => hasParameter(device, 'SENDTESTEMAIL');

/** The device sends what it has stored in this place. */
export const sendTestEMail = (device: QuarvDevice, { resourceIndex }: Resource): Observable<true> =>
  commandTo(device, { code: 'SENDTESTEMAIL' }, 0, resourceIndex);
