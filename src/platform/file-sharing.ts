import { Injectable } from '@angular/core';
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem';
import { Share } from '@capacitor/share';
import { onThisPlatform } from './on-this-platform';
import { NO_LIMIT, platformCall } from './platform-error';

/** A file that the app has made. */
export interface SharedFile {
  readonly name: string;
  readonly content: string | Uint8Array<ArrayBuffer>;
  readonly type: string;
}

const FOLDER = { path: 'shared', directory: Directory.Cache };

/** Hands files that the app has made to another app, or to the browser's downloads. */
@Injectable({ providedIn: 'root' })
export class FileSharing {
  private readonly handOver = onThisPlatform(
    () => share,
    () => download,
  );
  private readonly tidyUp = onThisPlatform(
    () => deleteShared,
    () => () => Promise.resolve(),
  );

  /** False when people change their minds. */
  share(...files: readonly SharedFile[]): Promise<boolean> {
    return platformCall(`share ${files.map(({ name }) => name).join(', ')}`, () => this.handOver(files), NO_LIMIT);
  }

  /** Deletes what was shared last. Until then, or until more is shared, the other app may still be reading it. */
  async forget(): Promise<void> {
    await platformCall('forget shared files', this.tidyUp).catch(() => undefined);
  }
}

async function share(files: readonly SharedFile[]): Promise<boolean> {
  await deleteShared();
  const written = [];
  for (const file of files) written.push((await Filesystem.writeFile({ ...placeOf(file), recursive: true })).uri);
  return Share.share({ files: written }).then(
    () => true,
    (error: { message?: string }) => {
      if (/cancel/i.test(error.message ?? '')) return false;
      throw error;
    },
  );
}

/** Without an encoding, the plug-in takes bytes as Base64. */
function placeOf({ name, content }: SharedFile) {
  const place = { ...FOLDER, path: `${FOLDER.path}/${name}` };
  if (typeof content === 'string') return { ...place, data: content, encoding: Encoding.UTF8 };
  return { ...place, data: btoa(Array.from(content, (byte) => String.fromCharCode(byte)).join('')) };
}

/** There may be none. */
const deleteShared = (): Promise<void> => Filesystem.rmdir({ ...FOLDER, recursive: true }).catch(() => undefined);

/** All at once: browsers ask before a download that no tap has begun. */
function download(files: readonly SharedFile[]): Promise<boolean> {
  for (const { name, content, type } of files) {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([content], { type }));
    link.download = name;
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  }
  return Promise.resolve(true);
}
