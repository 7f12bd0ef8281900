import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Navigation } from '@app/navigation/navigation';
import { OverlaysProvider } from '@app/services/overlays';
import { QuarvStorage } from '@app/services/storage';
import { AppRuntime } from '@platform/app-runtime';
import { Splash } from '@platform/splash';

/** Milliseconds that what is being stored may take. */
const STORED_WITHIN = 2000;

/** Starts the app anew. */
@Injectable({ providedIn: 'root' })
export class Restart {
  private readonly runtime = inject(AppRuntime);
  private readonly splash = inject(Splash);
  private readonly storage = inject(QuarvStorage);
  private readonly navigation = inject(Navigation);
  private readonly overlays = inject(OverlaysProvider);
  private readonly translate = inject(TranslateService);

  /** Loads the whole page again when everything handed to the storage is stored, after two seconds in any case. */
  async restartApp(message = 'APP.RESTART_MESSAGE'): Promise<void> {
    this.navigation.askNoMore();
    if (this.runtime.isNative) this.splash.cover();
    else this.overlays.loadingMessage.present({ text: this.translate.instant(message) });
    const late = new Promise<void>((resolve) => setTimeout(resolve, STORED_WITHIN));
    await Promise.race([this.storage.written(), late]);
    this.runtime.reload();
  }
}
