import { all, hasParameter, type Resource } from '@app/feature/bound-rows';
import { commandTo } from '@app/feature/command-to';
import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { concat, forkJoin, last, map, type Observable, of, switchMap } from 'rxjs';
import { ACCOUNT, EMAILS } from './email-codes';
import type { EMailPara } from './email-model';
import { NotificationPlaces } from './notification-places';

/** The e-mails that a controller sends by itself, and its account for them. */
class EMailNotifications extends DeviceResources<EMailPara> {
  private readonly emails = new NotificationPlaces(this.device, EMAILS);

  constructor(device: QuarvDevice) {
    super(device, ACCOUNT);
  }

  override read(one: Listed<EMailPara>, extent: Extent, age?: Age): Observable<EMailPara> {
    const emails = this.emails
      .installed()
      .pipe(switchMap((places) => all(places.map((place) => this.emails.read(place, age)))));
    return forkJoin([super.read(one, extent, age), emails]).pipe(
      map(([account, emailSettings]) => ({ ...account, emailSettings })),
    );
  }

  override write(record: EMailPara, changes: Partial<EMailPara>): Observable<true> {
    const { emailSettings = record.emailSettings, ...account } = changes;
    return concat(
      super.write(record, account),
      this.applyAccount(),
      this.emails.save(record.emailSettings, emailSettings),
    ).pipe(
      last(),
      map(() => true),
    );
  }

  private applyAccount(): Observable<true> {
    if (!hasParameter(this.device, 'UPDATEEMAILSETTINGS')) return of(true);
    return commandTo(this.device, { code: 'UPDATEEMAILSETTINGS' }, 0, 0, 'repeat');
  }
}

export const emailNotificationsOf = (device: QuarvDevice) => new EMailNotifications(device);

export const canSendTestEMail = (device: QuarvDevice): boolean => hasParameter(device, 'SENDTESTEMAIL');

/** The device sends what it has stored in this place. */
export const sendTestEMail = (device: QuarvDevice, { resourceIndex }: Resource): Observable<true> =>
  commandTo(device, { code: 'SENDTESTEMAIL' }, 0, resourceIndex);
