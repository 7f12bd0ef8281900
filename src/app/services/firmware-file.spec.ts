/*
 * Runs the download against a stubbed Http that answers with a chosen status and content, and
 * checks that bytes come back only for an ok reply that matches the entry's checksum.
 */
import { TestBed } from '@angular/core/testing';
import { Http } from '@platform/http';
import { expect, it } from 'vitest';
import { FirmwareFile } from './firmware-file';

// No text: read as one, and written again, it would be another file.
const IMAGE = new Uint8Array([0xe9, 0xff, 0x00, 0x80]);
/**
 * MD5 of the four bytes of IMAGE, in lower-case hex because the comparison is one of plain texts.
 */
const DIGEST = '991e43212b1ca6219b417d4270bff843';

// The 404 row carries the right bytes, so only the status can make it fail; a Response made
// without a status text leaves nothing after the colon.
it.each([
  [200, IMAGE, IMAGE],
  [200, IMAGE.slice(1), 'Mismatching checksum'],
  [404, IMAGE, '404: '],
])('gives only the file that the catalogue tells of (%s)', async (status, content, outcome) => {
  TestBed.configureTestingModule({
    providers: [{ provide: Http, useValue: { send: async () => new Response(content, { status }) } }],
  });
  const inEnglish = (Value: string) => [{ Language: 'EN', Value }];
  const entry = { Version: 1, Date: 0, DownloadUrl: inEnglish('https://a/b'), Checksum: inEnglish(DIGEST) };
  const download = TestBed.inject(FirmwareFile).download(entry);
  expect(await download.catch((error: Error) => error.message)).toEqual(outcome);
});
