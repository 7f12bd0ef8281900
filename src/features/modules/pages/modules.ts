/*
 * Lists the modules plugged into the connected controller and opens a modal for those that can be
 * configured. One stream drives the page: it reads at the start and again whenever `changed`
 * emits, and puts the result into the `modules` signal that the template shows. `configure` emits
 * on `changed` after the modal ends with a truthy result, so the list is read anew rather than
 * patched here.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { hardwareChipOutline } from 'ionicons/icons';
import { Subject, startWith, switchMap } from 'rxjs';
import { DeviceTasks } from '@app/feature/device-tasks';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { moduleIsConfigurable, moduleName } from '../module-identifiers';
import { getModuleEntries, type ModuleEntry } from '../modules.provider';
import { ModulesConfigModal } from '../pages';

addIcons({ hardwareChipOutline });

/** What is plugged into the slots of a controller. */
@Component({
  selector: 'app-modules',
  imports: [IonContent, IonIcon, IonItem, IonLabel, PageHeader, TranslatePipe],
  template: `
    <ion-header [heading]="'SYSTEM.MODULES.TITLE' | translate" />
    <ion-content>
      @if (modules()?.length === 0) {
        <div class="nothing">
          <ion-icon name="hardware-chip-outline" aria-hidden="true" />
          {{ 'SYSTEM.MODULES.EMPTY' | translate }}
        </div>
      } @else {
        <div class="page">
          <div class="group">
            @for (module of modules(); track module.resourceIndex) {
              <div>
                @let canConfigure = isConfigurable(module.Identifier);
                <ion-item [button]="canConfigure" [detail]="canConfigure" (click)="canConfigure && configure(module)">
                  <ion-label>
                    <h2>{{ nameOf(module) }}</h2>
                    <p>{{ classOf(module) }}</p>
                    @if (module.Version; as version) {
                      <p>{{ 'SYSTEM.MODULES.VERSION' | translate }} {{ (version / 100).toFixed(2) }}</p>
                    }
                  </ion-label>
                </ion-item>
              </div>
            }
          </div>
        </div>
      }
    </ion-content>
  `,
})
export class ModulesPage {
  private readonly device = inject(DEVICE);
  private readonly modals = inject(Modals);
  private readonly translate = inject(TranslateService);
  private readonly changed = new Subject<void>();
  protected readonly isConfigurable = moduleIsConfigurable;
  /**
   * Undefined until the first reading arrives: the template says that there are no modules only
   * for an empty array.
   */
  protected readonly modules = signal<readonly ModuleEntry[] | undefined>(undefined);

  constructor() {
    // `inject` works only while the class is being constructed, so the task wrapper is taken here
    // once and not inside `switchMap`.
    const read = getModuleEntries(this.device).pipe(inject(DeviceTasks).reading());
    // `startWith` triggers the first reading. A change during a reading drops that one for a new
    // one, so an older list can't overwrite a newer.
    this.changed
      .pipe(
        startWith(undefined),
        switchMap(() => read),
        takeUntilDestroyed(),
      )
      .subscribe((modules) => this.modules.set(modules));
  }

  protected nameOf({ Identifier }: ModuleEntry): string {
    return moduleName(Identifier ?? 0) ?? this.translate.instant('SYSTEM.MODULES.UNKNOWN');
  }

  protected classOf({ Class }: ModuleEntry): string {
    // The key of the whole group yields an object of names by class number. If it has no entry for
    // 9, the label is the word for class followed by 9.
    const names = this.translate.instant('SYSTEM.MODULES.CLASSNAME');
    return names[Class ?? ''] ?? `${this.translate.instant('SYSTEM.MODULES.CLASS')} ${Class}`;
  }

  protected async configure(module: ModuleEntry): Promise<void> {
    if (await this.modals.open(ModulesConfigModal, { module })) this.changed.next();
  }
}
