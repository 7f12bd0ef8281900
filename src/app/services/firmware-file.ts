import { inject, Injectable } from '@angular/core';
import { Http } from '@platform/http';
import type { FirmwareEntry } from './firmware-catalogue';

/** Longer than the largest file takes on a slow phone network, in milliseconds. */
const LONGEST_DOWNLOAD = 240_000;

/** The files that the firmware catalogue names. */
@Injectable({ providedIn: 'root' })
export class FirmwareFile {
  private readonly http = inject(Http);

  /** Fails unless the bytes are those that the catalogue tells of. `told` hears how far it has come, from 0 to 1. */
  async download(
    { DownloadUrl, Checksum }: FirmwareEntry,
    told?: (part: number) => void,
  ): Promise<Uint8Array<ArrayBuffer>> {
    const [{ md5 }, { bytesToHex }] = await Promise.all([
      import('@noble/hashes/legacy.js'),
      import('@noble/hashes/utils.js'),
    ]);
    const url = DownloadUrl[0]?.Value ?? '';
    const reply = await this.http.send({ url, limit: LONGEST_DOWNLOAD, told });
    if (!reply.ok) throw new Error(`${reply.status}: ${reply.statusText}`);
    const bytes = new Uint8Array(await reply.arrayBuffer());
    if (bytesToHex(md5(bytes)) !== Checksum[0]?.Value) throw new Error('Mismatching checksum');
    return bytes;
  }
}
