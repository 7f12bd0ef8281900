import { Injectable } from '@angular/core';
import { schema } from '@angular/forms/signals';
import { DeviceRecordsEditor } from '@app/feature/device-record-editor';
import { DeviceResources } from '@app/feature/device-resources';
import { RecordEditor } from '@app/forms';
import { DIGITAL_INPUTS, type DigitalInput } from './digital-input-codes';

class DigitalInputRow extends RecordEditor<DigitalInput> {
  readonly form = this.formFor(schema(() => undefined));
}

/** All digital inputs of a controller, in one form. */
@Injectable()
export class DigitalInputEditor extends DeviceRecordsEditor<DigitalInput, DigitalInputRow> {
  constructor() {
    super((device) => new DeviceResources(device, DIGITAL_INPUTS));
  }

  protected override newRow = () => new DigitalInputRow(DIGITAL_INPUTS.empty);
}
