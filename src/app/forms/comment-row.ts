import { Component } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { IonItem } from '@ionic/angular/ion-item';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { Row } from './row';

/** A text of several lines. */
@Component({
  selector: 'app-comment-row',
  imports: [FormField, IonItem, IonTextarea, TranslatePipe],
  template: `
    @if (!state().hidden()) {
      <ion-item>
        <ion-textarea
          autoGrow
          labelPlacement="stacked"
          [class]="marks()"
          [label]="label() | translate"
          [rows]="2"
          [maxlength]="state().maxLength?.()"
          [formField]="field()"
        />
      </ion-item>
    }
  `,
})
export class CommentRow extends Row<string> {}
