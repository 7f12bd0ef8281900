import { DestroyRef, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { FileSharing, type SharedFile } from '@platform/file-sharing';
import { onThisPlatform } from '@platform/on-this-platform';
import { getFileName } from '../backup-file-name';
import { bytesOf } from '../parameter-file';
import type { Backup } from '../settings-run';

/** Hands the files of a backup to the user. They hold passwords, and so stay on the phone no longer than the wizard is open. */
@Injectable()
export class BackupFiles {
  private readonly sharing = inject(FileSharing);
  private readonly translate = inject(TranslateService);
  readonly isOnPhone = onThisPlatform(
    () => true,
    () => false,
  );

  constructor() {
    void this.sharing.forget();
    inject(DestroyRef).onDestroy(() => void this.sharing.forget());
  }

  /** False when people change their minds. */
  saveToFile({ settings, sensorData }: Backup): Promise<boolean> {
    const files = [this.fileOf(settings, 'SYSTEM.PARAMETER.PARADEFS_FILENAME_SETTINGS', 'Settings')];
    if (sensorData) files.push(this.fileOf(sensorData, 'SYSTEM.PARAMETER.PARADEFS_FILENAME_SENSORDATA', 'Sensor data'));
    return this.sharing.share(...files);
  }

  private fileOf(text: string, content: string, english: string): SharedFile {
    const of = 'SYSTEM.PARAMETER.PARADEFS_FILENAME_CONJUNCTION';
    const words = [this.translate.instant(content), this.translate.instant(of)] as const;
    const name = getFileName(words, [english, 'of'], this.isOnPhone);
    return { name, content: bytesOf(text), type: 'text/plain;charset=ISO-8859-1' };
  }
}
