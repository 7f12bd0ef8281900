import { inject, Injectable } from '@angular/core';
import { compressToEncodedURIComponent, decompressFromEncodedURIComponent } from 'lz-string';
import { LoggingProvider } from '@app/services/logging';
import { SettingsProvider } from '@app/services/settings';
import { CONSTANTS } from '@core/model/constants';
import { Http } from '@platform/http';
import { type Action, ACTIONS, type AnswerTo, LIMITS, type ParametersOf, PLAIN, WITHOUT_LOGIN } from './cloud-actions';
import { unpackReadings } from './unpack-readings';

/** Who asks. */
export interface AuthParams {
  /** An e-mail address. */
  readonly authUserName: string;
  /** Enciphered, as the settings keep it. */
  readonly authPassphrase: string;
}

/** How the cloud answers every action; above 900 each kind of action has numbers of its own. */
export enum ApiResult {
  OK = 200,
  NODATA = 201,
  /** No answer, or none that can be read. */
  ERROR = 400,
  authenticationFailure = 901,
  /** The cloud has done what it was asked, but the user's e-mail address is still to be confirmed. */
  accountNotConfirmed = 993,
}

/** The cloud has refused an action, or not answered. */
export class CloudError extends Error {
  override readonly name = 'CloudError';

  constructor(
    action: Action,
    /** An `ApiResult`, or a number that only this kind of action has. */
    readonly status: number,
  ) {
    super(`${action}: ${status}`);
  }
}

interface Answer<A extends Action> {
  /** Absent where the cloud has nothing. */
  readonly data?: AnswerTo<A>;
  readonly isConfirmed: boolean;
}

/** Every call to the cloud service goes through here. */
@Injectable({ providedIn: 'root' })
export class CloudClient {
  private readonly http = inject(Http);
  private readonly settings = inject(SettingsProvider);
  private readonly logging = inject(LoggingProvider);

  /**
   * Asks the cloud once, and fails with a `CloudError`. The login is that of the settings, but for those who sign in or leave an
   * account.
   */
  async send<A extends Action>(
    action: A,
    parameters: ParametersOf<A>,
    login: AuthParams = this.login(),
  ): Promise<Answer<A>> {
    try {
      const reply = await this.post(action, { ...parameters, authAccountName: login.authUserName }, login);
      const answer = await answerOf(action, reply);
      if (![...WITHOUT_LOGIN, ...PLAIN].includes(action))
        this.settings.accept({ MyQuarvUser: login.authUserName, MyQuarvPassphrase: login.authPassphrase });
      return answer;
    } catch (error) {
      const failure = error instanceof CloudError ? error : new CloudError(action, ApiResult.ERROR);
      // Neither what was sent nor what came back: both may be secret.
      this.logging.log('appEvents', { cloud: action, status: failure.status });
      throw failure;
    }
  }

  /** That of the settings. */
  login(): AuthParams {
    const { MyQuarvUser = '', MyQuarvPassphrase = '' } = this.settings.allSettings();
    return { authUserName: MyQuarvUser, authPassphrase: MyQuarvPassphrase };
  }

  /** Somebody else may have signed in since, or nobody. */
  isCurrent({ authUserName, authPassphrase }: AuthParams): boolean {
    const login = this.login();
    return login.authUserName === authUserName && login.authPassphrase === authPassphrase;
  }

  private async post(action: Action, values: Record<string, unknown>, login: AuthParams): Promise<string> {
    const isOlder = action === 'getLightsources';
    const known = { ...values, type: action, context: 'ApiActionLightsource' };
    const parameters = Object.fromEntries(ACTIONS[action].map((name) => [name, known[name as keyof typeof known]]));
    const envelope = {
      ...(!isOlder && { 'X-ActionType': action }),
      'X-ActionParams': parameters,
      ...(!WITHOUT_LOGIN.includes(action) && { 'X-Auth': login }),
    };
    const json = JSON.stringify(envelope);
    const reply = await this.http.send({
      ...CONSTANTS.httpConfigPost,
      url: isOlder ? CONSTANTS.URL_API_QUARV : CONSTANTS.API_MYQUARV_URL_ONLINE,
      body: PLAIN.includes(action) ? json : compressToEncodedURIComponent(json),
      limit: LIMITS[action] ?? CONSTANTS.TIMEOUT_DELAY,
    });
    if (!reply.ok) throw new CloudError(action, ApiResult.ERROR);
    return reply.text();
  }
}

/** The login is wrong, or the account may not do this. */
const REFUSED = [901, 902, 903];

async function answerOf<A extends Action>(action: A, reply: string): Promise<Answer<A>> {
  if (PLAIN.includes(action)) {
    const status = Number(/"Status":\s*(\d+)/.exec(reply)?.[1]);
    if (REFUSED.includes(status)) throw new CloudError(action, status);
    return { isConfirmed: true };
  }
  if (!reply) throw new CloudError(action, ApiResult.NODATA);
  const { Status = ApiResult.ERROR, Data }: { Status?: number; Data?: string | null } = JSON.parse(reply);
  if (Status === ApiResult.NODATA) return { isConfirmed: true };
  const isConfirmed = Status !== ApiResult.accountNotConfirmed;
  const isRefused = Status !== ApiResult.OK && isConfirmed;
  // A list of a logbook's sources counts, whatever else the cloud says.
  const mayCount = action === 'getSourcedetails' && Status !== ApiResult.authenticationFailure && !!Data;
  if (isRefused && !mayCount) throw new CloudError(action, Status);
  if (!Data || action === 'getAuthentication') return { isConfirmed };
  if (action === 'getMeasurementValuesLogbook')
    return { isConfirmed, data: (await unpackReadings(Data)) as AnswerTo<A> };
  const text = decompressFromEncodedURIComponent(Data);
  if (!text) throw new CloudError(action, ApiResult.ERROR);
  const data = JSON.parse(text);
  if (isRefused && !Array.isArray(data)) throw new CloudError(action, Status);
  return { isConfirmed, data };
}
