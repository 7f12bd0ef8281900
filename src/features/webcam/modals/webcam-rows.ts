/*
 * Draws the fields of a camera's form, for the edit modal as a whole and for the wizard part by
 * part. It holds no values itself: the rows write straight into the form of the parent, whose
 * rules decide what is hidden or locked. The commands come below the group, as they bring a group
 * of their own, and only while the rules do not hide them.
 */
import { Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { NumberRow, RowGroup, SelectRow, TextRow, ToggleRow } from '@app/forms';
import { WebcamAuthenticationMethod as Login, WebcamMediaType as Type } from '@core/model/webcam';
import type { EditedWebcam } from '../edited-webcam';
import { WebcamActions } from './webcam-actions';

/**
 * The same words as the parts in the wizard's STEPS, which are passed in as they are. A new step
 * needs its word here too.
 */
type Part = 'name' | 'address' | 'login' | 'cycle' | 'control';

/** The settings of a camera: all of them, or those of one step of the wizard. */
@Component({
  selector: 'app-webcam-rows',
  imports: [IonIcon, NumberRow, RowGroup, SelectRow, TextRow, ToggleRow, TranslatePipe, WebcamActions],
  template: `
    <app-row-group>
      @if (shows('name')) {
        <app-text-row label="WEBCAM.NAME" [field]="form().Name" />
      }
      @if (shows('address')) {
        <app-select-row label="WEBCAM.TYPE" [choices]="types" [field]="form().Type" />
        <app-text-row class="long" type="url" label="WEBCAM.URL" [field]="form().URL" />
        <p class="note">
          <ion-icon name="information-circle" aria-hidden="true" />
          {{ 'WEBCAM.URL_INFO' | translate }}
        </p>
      }
      @if (shows('login')) {
        <app-select-row label="WEBCAM.AUTHENTICATION" [choices]="logins()" [field]="form().AuthenticationMethod" />
        <app-text-row label="WEBCAM.USERNAME" [field]="form().User" />
        <app-text-row type="password" label="WEBCAM.PASSWORD" [field]="form().Password" />
      }
      @if (shows('cycle')) {
        <app-toggle-row label="WEBCAM.UPDATE_IMAGE" [field]="form().refreshEnabled" />
        <app-number-row label="WEBCAM.REFRESH_CYCLE" unit="WEBCAM.REFRESH_CYCLE_UNIT" [field]="form().RefreshCycle" />
      }
      @if (shows('control')) {
        <app-toggle-row label="WEBCAM.CONTROL" [field]="form().actionsEnabled" />
      }
    </app-row-group>
    @if (shows('control') && !form().Actions().hidden()) {
      <app-webcam-actions [form]="form()" />
    }
  `,
  styles: `
    .note {
      margin: 0;
      padding: 12px var(--app-pad);
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
  `,
})
export class WebcamRows {
  readonly form = input.required<FieldTree<EditedWebcam>>();
  /**
   * Left out by the edit modal, which thereby gets all the rows.
   */
  readonly part = input<Part>();

  /**
   * ONVIF is not offered here, though the rules know that type.
   */
  protected readonly types = [
    { value: Type.MJPEG, text: 'WEBCAM.TYPES.MJPEG' },
    { value: Type.Video, text: 'WEBCAM.TYPES.VIDEO' },
    { value: Type.Image, text: 'WEBCAM.TYPES.IMAGE' },
  ];
  /** The camera decides how it wants to be told name and password. Both stored methods stand for that. */
  protected readonly logins = computed(() => {
    // The HTTP entry takes the value that is stored, so a camera with HTTPBasic finds its method
    // in the list and keeps it on saving. Once another method is chosen, isBasic turns false and
    // the entry becomes HTTPDigest; going back to HTTP then stores that one.
    const isBasic = this.form().AuthenticationMethod().value() === Login.HTTPBasic;
    return [
      { value: Login.None, text: 'WEBCAM.AUTH_METHODS.NONE' },
      { value: Login.URL, text: 'WEBCAM.AUTH_METHODS.URL' },
      { value: isBasic ? Login.HTTPBasic : Login.HTTPDigest, text: 'WEBCAM.AUTH_METHODS.HTTP' },
    ];
  });

  protected shows(part: Part): boolean {
    // Without a part each question is answered with yes; with 'login' only the three login rows
    // are left.
    return !this.part() || this.part() === part;
  }
}
