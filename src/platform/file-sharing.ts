import { Injectable } from '@angular/core';
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem';
import { Share } from '@capacitor/share';
import { onThisPlatform } from './on-this-platform';
import { platformCall } from './platform-error';

const FOLDER = 'shared';
/** People take their time to choose where it goes. */
const NO_LIMIT = 2 ** 31 - 1;

/** Hands a file that the app has made to another app, or to the browser's downloads. */
@Injectable({ providedIn: 'root' })
export class FileSharing {
  private readonly handOver = onThisPlatform(
    () => share,
    () => download,
  );

  async share(name: string, text: string, type: string): Promise<void> {
    await platformCall(`share ${name}`, () => this.handOver(name, text, type), NO_LIMIT);
  }
}

/** The file stays until the next one: the other app may still be reading it. */
async function share(name: string, data: string): Promise<void> {
  const directory = Directory.Cache;
  await Filesystem.rmdir({ path: FOLDER, directory, recursive: true }).catch(() => undefined);
  const file = { path: `${FOLDER}/${name}`, directory, data, encoding: Encoding.UTF8, recursive: true };
  const { uri } = await Filesystem.writeFile(file);
  // Fails when people change their minds.
  await Share.share({ files: [uri] }).catch(() => undefined);
}

async function download(name: string, text: string, type: string): Promise<void> {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([text], { type: `${type};charset=utf-8` }));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
