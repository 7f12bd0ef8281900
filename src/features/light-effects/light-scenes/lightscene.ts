/*
 * Brings together two forms that are kept apart: the one of LightsceneEditor, which holds the
 * scene itself, and a local one with the fade for the next start. The limits for both come from
 * the editor. The names of the channels are read from the illumination resources of the same
 * device, and the page works without them.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { form, schema } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DetailsPage } from '@app/feature/details-page';
import { ResourceLists } from '@app/feature/resource-lists';
import {
  limitsOf,
  NumberRow,
  RowGroup,
  SettingsForm,
  SliderRow,
  TextRow,
  UsedRow,
  wholeNumber,
  within,
  WritePermissionRequired,
} from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { catchError, of } from 'rxjs';
import { UNITS } from '../units';
import { LightsceneButton } from './lightscene-button';
import type { LightscenePara } from './lightscene-codes';
import { LightsceneEditor } from './lightscene-editor';
import { canFade } from './lightscene.provider';

interface Start {
  fade: number | null;
}

/** One light scene: it starts and stops here, and how bright each channel is in it is set. */
@Component({
  selector: 'app-lightscene',
  imports: [
    IonButton,
    LightsceneButton,
    NumberRow,
    PageHeader,
    RowGroup,
    SettingsForm,
    SliderRow,
    TextRow,
    TranslatePipe,
    UsedRow,
    WritePermissionRequired,
  ],
  providers: [LightsceneEditor],
  templateUrl: './lightscene.html',
  styles: `
    .all {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(9rem, 1fr));
      gap: 0 var(--app-gap);
      margin-top: var(--app-gap);
    }
  `,
})
export class LightscenePage extends DetailsPage<LightscenePara> {
  private readonly device = inject(DEVICE);
  private readonly translate = inject(TranslateService);
  /**
   * Comes from the providers of this component, so each page has an editor of its own. The fields
   * below read it while they are initialized, so it has to stay above them.
   */
  protected readonly editor = inject(LightsceneEditor);
  protected readonly form = this.editor.form;
  protected readonly units = UNITS;
  protected readonly canFade = canFade(this.device);

  /** How the next start is to be: nothing that the page saves. */
  protected readonly start = form(
    signal<Start>({ fade: 10 }),
    schema((row) => {
      // The limit is passed as a function, so it is looked up when the check needs it.
      within(row.fade, () => limitsOf(this.editor.limits, 'fadeDuration'));
      wholeNumber(row.fade);
    }),
  );

  /**
   * Empty until the list arrives. After a failure it becomes empty and stays so for as long as the
   * page lives, since catchError ends the stream with that one value.
   */
  private readonly lamps = toSignal(
    inject(ResourceLists)
      .of(this.device, 'illumination')
      // A scene can be set without their names.
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );

  /**
   * Takes the lamp by its position in the list, and counts from 1 for the reader: channel 0
   * without a lamp, or with an empty description, gets the translated word and "1".
   */
  protected nameOf(channel: number): string {
    return (
      this.lamps()[channel]?.description || `${this.translate.instant('ILLUMINATION.ILLUMINATION')} ${channel + 1}`
    );
  }
}
