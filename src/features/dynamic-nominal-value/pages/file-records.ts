import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { AddRow, WritePermissionRequired } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { FileChooserComponent } from '@app/widgets/file-chooser';
import { DynamicNominalValueSourceType as SOURCE } from '../channel-codes';
import { ChannelEditor } from '../channel-editor';
import type { DynamicNominalValueFileRecord } from '../file-records';
import { FileRecordsEditor } from '../file-records-editor';
import { DynamicNominalValueFileRecordsAddEditModal } from '../pages';
import { valueUnit } from '../value-type';
import { RecordsTable } from './records-table';

/** The file of a channel: its records, how they come in, and how they reach the device. */
@Component({
  selector: 'app-file-records',
  imports: [AddRow, FileChooserComponent, IonButton, IonIcon, RecordsTable, TranslatePipe, WritePermissionRequired],
  template: `
    <div class="group-head">
      <h2>{{ 'DYNAMIC_NOMINAL_VALUE.FILES.TITLE' | translate }}</h2>
    </div>
    <p class="quiet">{{ 'DYNAMIC_NOMINAL_VALUE.FILES.HINT_USAGE' | translate }}</p>
    <div class="import">
      <file-chooser
        name="fileUpload"
        accept=".csv"
        [text]="'DYNAMIC_NOMINAL_VALUE.FILES.CHOOSE_FILE' | translate"
        [(value)]="fileToUpload"
      />
      <ion-button fill="outline" [disabled]="!fileToUpload().length || file.isReading()" (click)="import()">
        {{ 'DYNAMIC_NOMINAL_VALUE.FILES.IMPORT_CSV' | translate }}
      </ion-button>
    </div>
    <div class="group">
      @if (file.isReading()) {
        <p class="state" role="status">{{ 'DYNAMIC_NOMINAL_VALUE.FILES.READING' | translate }}</p>
      } @else if (content(); as content) {
        <p class="state" role="status">
          <ion-icon name="information-circle" aria-hidden="true" />
          {{ 'DYNAMIC_NOMINAL_VALUE.TABLE_FILE_RECORDS.INFORMATION.' + content | translate }}
        </p>
      }
      @if (file.records().length) {
        <app-records-table [records]="file.records()" [unit]="unit()" (edit)="editRecord($event)" />
      }
      <app-add-row [disabled]="file.isReading()" (add)="editRecord()" />
    </div>
    <ion-button expand="block" writePermissionRequired [disabled]="!file.mayUpload()" (click)="upload()">
      {{ 'DYNAMIC_NOMINAL_VALUE.FILES.UPLOAD' | translate }}
    </ion-button>
    <ion-button
      expand="block"
      fill="outline"
      color="danger"
      writePermissionRequired
      [disabled]="!file.fileIsAvailable() || file.isReading()"
      (click)="file.delete(channel())"
    >
      {{ 'DYNAMIC_NOMINAL_VALUE.FILES.DELETE' | translate }}
    </ion-button>
  `,
  styles: `
    .quiet {
      margin: 0 0 var(--app-gap);
      color: var(--app-soft);
    }
    .import {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-gap);
      margin-bottom: var(--app-gap);
    }
    .state {
      display: flex;
      align-items: center;
      gap: var(--app-gap);
      padding: var(--app-pad);
    }
    .state ion-icon {
      flex: none;
      font-size: 20px;
    }
    ion-button[expand='block'] {
      margin-top: var(--app-gap);
    }
  `,
})
export class FileRecords {
  readonly channel = input.required<number>();
  private readonly editor = inject(ChannelEditor);
  protected readonly file = inject(FileRecordsEditor);
  private readonly modals = inject(Modals);
  /** That of the records, also while people are asked whether the channel may have another type. */
  protected readonly unit = computed(() => valueUnit(this.file.sensorType()));
  /** The device goes by its file only once the channel is saved as one that has a file. */
  protected readonly content = computed(() => {
    const content = this.file.content();
    const isUnused =
      content === 'CONTENT_TYPE_DNV_UPLOADED_AND_USED' && this.editor.stored.SourceType !== SOURCE.DNV_SOURCETYPE_FILE;
    return isUnused ? 'CONTENT_TYPE_DNV_UPLOADED_NOT_USED' : content;
  });
  protected readonly fileToUpload = signal<readonly File[]>([]);

  protected import(): void {
    const [file] = this.fileToUpload();
    if (file) void this.file.import(file, this.editor.type(), this.editor.limits());
  }

  /** Without a record it adds one. */
  protected async editRecord(record?: DynamicNominalValueFileRecord): Promise<void> {
    const sensorType = this.editor.type();
    const next = await this.modals.open(DynamicNominalValueFileRecordsAddEditModal, { record, sensorType });
    if (next) this.file.replace(record, next, sensorType);
  }

  protected async upload(): Promise<void> {
    if (await this.file.upload(this.channel())) this.fileToUpload.set([]);
  }
}
