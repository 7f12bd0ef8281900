/*
 * Edits a copy of one interface's fields and closes with the changes, without writing to the
 * device itself. The settings of the whole page come in, interfaceOf cuts out the part for the
 * chosen kind, and changesOf turns the edits back into fields of the page.
 */
import { Component, inject, input, type OnInit } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY_INTERFACE, interfaceRules } from '@app/feature/network-interface';
import { AddressRows, WirelessRows } from '@app/feature/network-interface-rows';
import { editableIf, RecordEditor, RowGroup, ToggleRow } from '@app/forms';
import { Modals } from '@app/navigation/modals';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import {
  changesOf,
  EMPTY_NETWORK,
  INTERFACE_NAMES,
  type InterfaceKind,
  interfaceOf,
  type NetworkPagePara,
} from '../network-model';
import { mayKnowPasswords } from '../network.provider';

/** The settings of one of the device's interfaces. Ends with what was changed, which the page then saves. */
@Component({
  selector: 'app-interface-configuration-modal',
  imports: [AddressRows, ModalFrame, RowGroup, ToggleRow, TranslatePipe, WirelessRows],
  template: `
    <app-modal-frame [heading]="names[kind()] | translate" [ready]="editor.savable()" (done)="apply()">
      <div class="page cards">
        <app-row-group>
          <app-toggle-row label="NETWORK.ACTIVE" [field]="form.isActive" />
        </app-row-group>
        <app-wireless-rows [form]="form" />
        <app-address-rows [form]="form" />
      </div>
    </app-modal-frame>
  `,
})
export class InterfaceConfigurationModalPage implements OnInit {
  /**
   * Declared for the type alone: no property is created at run time.
   */
  declare readonly result?: Partial<NetworkPagePara>;
  readonly kind = input<InterfaceKind>('client');
  /** As the page has them, with its unsaved edits. */
  readonly settings = input<NetworkPagePara>(EMPTY_NETWORK);

  private readonly modals = inject(Modals);
  private readonly device = inject(DEVICE);
  protected readonly names = INTERFACE_NAMES;
  protected readonly editor = new RecordEditor(EMPTY_INTERFACE);
  protected readonly form = this.editor.formOfTold((row) => {
    interfaceRules(row);
    // Evaluated as a function, so the passphrase follows what the device allows at that time and
    // not just when the form is built.
    editableIf(row, () => mayKnowPasswords(this.device), [row.passphrase]);
  });

  /**
   * Inputs are set only after construction, so the editor starts with the empty interface and is
   * loaded here.
   */
  ngOnInit(): void {
    this.editor.load(interfaceOf(this.settings(), this.kind()));
  }

  protected apply(): void {
    // Checked again here, so that the modal can't close with values that may not be saved, however
    // the event came about.
    if (!this.editor.savable()) return;
    void this.modals.close(changesOf(this.settings(), this.kind(), this.editor.changes()));
  }
}
