import { inject, Injectable } from '@angular/core';
import { type ModulePath, WifiModuleApi } from '@app/devices/wifi-module-api';
import type { ApiAuth } from '@core/model/wifi-module';

interface Answer {
  readonly status: number;
  readonly text: string;
}

/** What an upload takes at most, and how long a module may be away after it, in milliseconds. */
const LONGEST_UPLOAD = 120_000;
const LONGEST_RESTART = 60_000;
const PAUSE = 2000;

/** Gives Wi-Fi modules files for themselves: firmware, a file system, or the page that they serve. */
@Injectable({ providedIn: 'root' })
export class ModuleUpload {
  private readonly modules = inject(WifiModuleApi);

  /**
   * The module's answer; nothing when there was none. One that restarts with its new firmware may do so before its answer is out:
   * then it counts as given once the module is back with another version.
   */
  async send(host: string | undefined, path: ModulePath, file: File, auth: ApiAuth): Promise<Answer | undefined> {
    const before = await this.version(host);
    try {
      const reply = await this.modules.sendFile(host, path, file, auth, LONGEST_UPLOAD);
      return { status: reply.status, text: await reply.text() };
    } catch {
      // Its page has no version by which that would show.
      return path === 'update' && before && (await this.isRenewed(host, before))
        ? { status: 200, text: 'OK' }
        : undefined;
    }
  }

  private async isRenewed(host: string | undefined, before: number): Promise<boolean> {
    for (const end = Date.now() + LONGEST_RESTART; Date.now() < end;) {
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
      const version = await this.version(host);
      if (version && version !== before) return true;
    }
    return false;
  }

  private async version(host?: string): Promise<number | undefined> {
    const status = await this.modules.status(host).catch(() => undefined);
    return status?.Module.WiFiFirmwareVersion;
  }
}
