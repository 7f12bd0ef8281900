import { Injectable } from '@angular/core';
import { DeviceRecordEditor } from '@app/feature/device-record-editor';
import { type TextCommandsPara, textCommandsOf } from './text-commands.provider';

@Injectable()
export class TextCommandsEditor extends DeviceRecordEditor<TextCommandsPara> {
  readonly form = this.formOfTold(() => undefined);

  constructor() {
    super(textCommandsOf);
  }
}
