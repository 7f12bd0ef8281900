/*
 * Lists the scenes of the device, marks the running one and lets the footer stop it. Two sources
 * meet in active: the records of the list, and the running state from runningSceneOf, which the
 * start button of a scene uses too. The template takes both the mark and the state of the footer
 * button from active, so they can't disagree.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { DeviceTasks } from '@app/feature/device-tasks';
import { ListContent } from '@app/feature/list-content';
import { RecordList } from '@app/feature/record-list';
import { WritePermissionRequired } from '@app/forms';
import { whileShown } from '@app/navigation/shown';
import { DEVICE } from '@app/services/current-device';
import { ListRow } from '@app/widgets/list-row';
import { PageHeader } from '@app/widgets/page-header';
import { LightscenePage } from '../pages';
import { lightscenesOf, runningSceneOf } from './lightscene.provider';

/** The light scenes of a device, and which of them runs. */
@Component({
  selector: 'app-lightscenes',
  imports: [IonButton, IonFooter, IonToolbar, ListContent, ListRow, PageHeader, TranslatePipe, WritePermissionRequired],
  template: `
    <ion-header [heading]="'LIGHT_SCENARIOS.TITLE' | translate" />
    <app-list-content none="LIGHT_SCENARIOS.NONE_INSTALLED" icon="bulb-outline" [of]="list">
      @for (scene of list.records(); track scene.resourceIndex) {
        <app-list-row
          [heading]="('LIGHT_SCENARIOS.LIGHT_SCENARIO' | translate) + ' ' + (scene.resourceIndex + 1)"
          [description]="scene.description"
          (click)="list.open(scene)"
        >
          @if (scene === active()) {
            <span slot="end" class="pill runs">{{ 'SHARED.RUNS' | translate }}</span>
          }
        </app-list-row>
      }
    </app-list-content>
    <ion-footer>
      <ion-toolbar>
        <ion-button
          expand="block"
          fill="outline"
          writePermissionRequired
          [disabled]="!active()"
          (click)="disableActiveLightscene()"
        >
          {{ 'LIGHT_SCENARIOS.BTN_DISABLE_LIGHTSCENE' | translate }}
        </ion-button>
      </ion-toolbar>
    </ion-footer>
  `,
})
export class LightscenesPage {
  private readonly device = inject(DEVICE);
  private readonly tasks = inject(DeviceTasks);
  private readonly running = runningSceneOf(this.device);
  /**
   * The details page comes from '../pages', which loads its component by a dynamic import, so this
   * list doesn't pull in the code of the editor.
   */
  protected readonly list = new RecordList(lightscenesOf, { details: LightscenePage });
  /**
   * Returns the very object from the records, which the template relies on when it compares with
   * ===. It is undefined while no scene runs, and also while the running one isn't among the
   * records; then no row is marked and the button is disabled.
   */
  protected readonly active = computed(() =>
    this.list.records().find(({ resourceIndex }) => this.running.isActive(resourceIndex)),
  );

  /**
   * The values themselves aren't used here, as the page reads the state through isActive.
   * takeUntilDestroyed stands last so that it ends the whole chain, and without an argument it
   * works only in an injection context such as this constructor.
   */
  constructor() {
    this.running.live.pipe(whileShown(), takeUntilDestroyed()).subscribe();
  }

  protected disableActiveLightscene(): void {
    // Read once, so the check and the stop are about the same scene even if the state changes
    // meanwhile. Without a running scene nothing is sent.
    const scene = this.active();
    if (scene)
      this.running
        .stop(scene.resourceIndex)
        .pipe(this.tasks.acting({ ...this.running.activity.texts.stop, stops: true }))
        .subscribe();
  }
}
