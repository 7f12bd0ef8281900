import { inject, Injectable } from '@angular/core';
import { defer, map, type Observable, retry, switchMap, throwError, timeout } from 'rxjs';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { CONSTANTS } from '@core/model/constants';
import { networkOf } from '@features/network/network.provider';
import { Http, type HttpRequest } from '@platform/http';
import { type DynamicNominalValueFile, fileRecordsParse, fileRecordsSerialize } from './file-records';

/** How the web server says that it has no such file, and that something is done. */
const [FALSE, TRUE] = ['0', '1'];
const FURTHER_ATTEMPTS = 3;

/** Brings the files of channels to the controller's web server and back. */
@Injectable()
export class DnvFileTransfer {
  private readonly http = inject(Http);
  private readonly device = inject(DEVICE);
  private readonly host = inject(CURRENT_DEVICE).managedDevice?.Host;

  /** `null` where the channel has no file. Fails when what comes isn't one. */
  read(channel: number): Observable<DynamicNominalValueFile | null> {
    return this.ask(channel, { url: `/dnv.${channel}`, headers: { method: 'read' } }).pipe(
      map((reply) => {
        const file = fileRecordsParse(reply);
        if (!file && textOf(reply) !== FALSE) throw new Error('no file of nominal values');
        return file ?? null;
      }),
    );
  }

  /** Whether the device has taken the file. */
  upload(channel: number, file: DynamicNominalValueFile): Observable<boolean> {
    const body = new FormData();
    body.append('', new Blob([fileRecordsSerialize(file)]), `dnv.${channel}`);
    return this.change(channel, 'upload', body);
  }

  delete(channel: number): Observable<boolean> {
    return this.change(channel, 'delete');
  }

  private change(channel: number, method: string, body?: FormData): Observable<boolean> {
    const request = { url: '/dnvupload', method: 'POST', headers: { method }, body };
    return this.ask(channel, request).pipe(map((reply) => textOf(reply) === TRUE));
  }

  /** Tries again when the server doesn't answer or has failed, but no longer than people wait for a device. */
  private ask(channel: number, { url, headers, ...request }: HttpRequest): Observable<Uint8Array> {
    const send = (login: string) =>
      this.http.send({
        ...request,
        url: `http://${this.host}${url}`,
        headers: {
          ...headers,
          channel: `${channel}`,
          authorization: `Basic ${btoa(login)}`,
          'cache-control': 'max-age=1',
        },
      });
    const login = networkOf(this.device).getParasForDynamicNominalValueProvider();
    return login.pipe(
      switchMap(({ WebinterfaceAdminUser: user, WebinterfaceAdminPW: password }) =>
        password && this.host
          ? defer(() => send(`${user}:${password}`)).pipe(switchMap(bytesOf), retry(FURTHER_ATTEMPTS))
          : throwError(() => new Error('no login for the web server')),
      ),
      timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
    );
  }
}

async function bytesOf(reply: Response): Promise<Uint8Array> {
  if (!reply.ok) throw new Error(`status ${reply.status}`);
  return new Uint8Array(await reply.arrayBuffer());
}

/** A status is one digit; line ends may follow. */
const textOf = (reply: Uint8Array): string => (reply.length < 18 ? String.fromCharCode(...reply.slice(0, 1)) : '');
