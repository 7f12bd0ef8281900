/*
 * Sets up one module: the channel and address of a PWC module, or the kind of a sensor module.
 * ngOnInit() chooses between two editors by the identifier of the given entry, and the template
 * shows the part whose editor exists, once that editor knows its values. The button of the frame
 * is ready while the editor is savable, and writes through it.
 */
import { Component, inject, Injector, input, type OnInit, runInInjectionContext } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { radioChannels } from '@app/feature/radio-channels';
import { type Choice, ChoiceRows, RowGroup, SelectRow } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { ModalFrame } from '@app/widgets/modal-frame';
import { getValidationParas } from '@core/model/limits/validation-paras';
import { ModuleEditor } from '../module-editor';
import { kindsOf, MODULE_IDENTIFIER as ID, moduleName } from '../module-identifiers';
import {
  type ModuleEntry,
  type PWCModuleConfigPara,
  pwcOf,
  type SensorModuleConfigPara,
  sensorModulesOf,
} from '../modules.provider';

/**
 * Needs an entry for every identifier that kindsOf() can return, or the key of the text would end
 * in "undefined". Variants may share a text, as they are never offered together: 16, 20 and 14 are
 * all "PH".
 */
const KINDS: Readonly<Record<number, string>> = {
  [ID.MODULEID_INT_PH]: 'PH',
  [ID.MODULEID_INT_PH_TEMP]: 'PH',
  [ID.MODULEID_PH_2LEVEL]: 'PH',
  [ID.MODULEID_INT_REDOX]: 'REDOX',
  [ID.MODULEID_INT_REDOX_TEMP]: 'REDOX',
  [ID.MODULEID_REDOX_2LEVEL]: 'REDOX',
  [ID.MODULEID_INT_CONDUCTANCE_F_PH]: 'FRESH_PH',
  [ID.MODULEID_INT_CONDUCTANCE_S_PH]: 'SEA_PH',
  [ID.MODULEID_INT_CONDUCTANCE_F_REDOX]: 'FRESH_REDOX',
  [ID.MODULEID_INT_CONDUCTANCE_S_REDOX]: 'SEA_REDOX',
};

/** What a sensor module measures, or how the controller talks to pumps by radio. Ends with `true` once that has changed. */
@Component({
  selector: 'app-modules-config-modal',
  imports: [ChoiceRows, ModalFrame, RowGroup, SelectRow, TranslatePipe],
  template: `
    <app-modal-frame
      action="SHARED.BUTTONS.SAVE"
      [heading]="name + ' ' + ('SYSTEM.MODULES.CONFIG.TITLE' | translate)"
      [ready]="editor.savable()"
      (done)="editor.writePage()"
    >
      @if (editor.known()) {
        <div class="page">
          @if (radio) {
            <app-row-group>
              <app-select-row
                label="SYSTEM.MODULES.CONFIG.CHANNEL"
                [field]="radio.form.WirelessChannel"
                [choices]="channels"
              />
              <app-select-row
                label="SYSTEM.MODULES.CONFIG.ADDRESS"
                [field]="radio.form.WirelessAddress"
                [choices]="addresses"
              />
            </app-row-group>
          }
          @if (sensor) {
            <p>{{ 'SYSTEM.MODULES.CONFIG.DESCRIPTION' | translate }}</p>
            <app-choice-rows
              label="SYSTEM.MODULES.CONFIG.DESCRIPTION"
              [field]="sensor.form.Identifier"
              [choices]="kinds"
            />
          }
        </div>
      }
    </app-modal-frame>
  `,
})
export class ModulesConfigModalPage implements OnInit {
  /**
   * Only a type for the result; `declare` creates no field at run time.
   */
  declare readonly result?: true;
  readonly module = input.required<ModuleEntry>();

  private readonly device = inject(DEVICE);
  private readonly injector = inject(Injector);
  private readonly limits = getValidationParas(this.device).modulesValidationParas.PWCValidationParas;
  protected readonly channels = radioChannels(this.limits);
  /**
   * Both limits can be chosen, hence the + 1: limits of 1 and 4 would give 1, 2, 3 and 4.
   */
  protected readonly addresses = Array.from(
    { length: this.limits.AddressMax - this.limits.AddressMin + 1 },
    (_, i) => ({
      value: i + this.limits.AddressMin,
      text: `${i + this.limits.AddressMin}`,
    }),
  );

  protected name = '';
  protected kinds: Choice<number | null>[] = [];
  /**
   * Set in ngOnInit(), as it depends on the required input, which can't be read during
   * construction.
   */
  protected editor!: ModuleEditor<PWCModuleConfigPara> | ModuleEditor<SensorModuleConfigPara>;
  /** One of these is the editor. */
  protected radio?: ModuleEditor<PWCModuleConfigPara>;
  protected sensor?: ModuleEditor<SensorModuleConfigPara>;

  ngOnInit(): void {
    const { resourceIndex, Identifier } = this.module();
    // A missing identifier counts as 0, which has no name, so the heading then starts with an
    // empty one.
    this.name = moduleName(Identifier ?? 0) ?? '';
    const kinds = kindsOf(Identifier);
    // Module 20 gets 20 and 28, with 20 disabled. A conductivity module gets four kinds, and its
    // present one stays enabled.
    this.kinds = kinds.map((value) => ({
      value,
      text: `SYSTEM.MODULES.CONFIG.SENSORS.${KINDS[value]}`,
      // Of two there is only the other one to choose.
      disabled: kinds.length === 2 && value === Identifier,
    }));
    // The editor calls inject(), which ngOnInit() doesn't allow by itself. The assignments inside
    // also set the field that the template tests. The radio settings are opened at index 0
    // whatever slot the module is in, those of a sensor at its own slot.
    this.editor = runInInjectionContext(this.injector, () =>
      Identifier === ID.MODULEID_PWC
        ? (this.radio = new ModuleEditor(pwcOf(this.device), 0))
        : (this.sensor = new ModuleEditor(sensorModulesOf(this.device), resourceIndex)),
    );
  }
}
