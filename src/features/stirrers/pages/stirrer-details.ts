import { Component, computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { concat, map, of, switchMap } from 'rxjs';
import { DetailsPage } from '@app/feature/details-page';
import { readBeside } from '@app/feature/read-beside';
import { ResourceLists } from '@app/feature/resource-lists';
import { type Choice, countedChoices, NumberRow, RowGroup, SelectRow, SettingsForm, TextRow } from '@app/forms';
import { DEVICE } from '@app/services/current-device';
import { PageHeader } from '@app/widgets/page-header';
import { isDosingPump } from '@core/model/family';
import { ActivatedBy, type StirrerPara } from '../stirrer-codes';
import { StirrerEditor } from '../stirrer-editor';

const GROUPS = 'STIRRERS.VIEW_DETAILS.GROUPS';
const ACTIVATED_BY = 'STIRRERS.VIEW_DETAILS.DROPDOWN_ACTIVATEDBY';

/** With what a stirrer can run. */
const PARTNERS = {
  [ActivatedBy.Nothing]: undefined,
  [ActivatedBy.DosingPump]: 'dosingPumps',
  [ActivatedBy.SwitchChannel]: 'switches',
} as const;

/** One stirrer with its settings. */
@Component({
  selector: 'app-stirrer-details',
  imports: [NumberRow, PageHeader, RowGroup, SelectRow, SettingsForm, TextRow, TranslatePipe],
  providers: [StirrerEditor],
  template: `
    <ion-header [heading]="('STIRRERS.STIRRER' | translate) + ' ' + (index() + 1)" />
    <app-settings-form [known]="editor.known()" [savable]="editor.savable()" (save)="editor.writePage()">
      <app-row-group>
        <app-text-row label="SHARED.DESCRIPTION" [field]="form.description" />
        <app-select-row label="STIRRERS.VIEW_DETAILS.MODEL" [field]="form.Model" [choices]="models" />
      </app-row-group>

      <app-row-group [heading]="activationHeading">
        <app-select-row
          label="STIRRERS.VIEW_DETAILS.ACTIVATED_BY"
          [field]="form.activatedBy"
          [choices]="activations"
          [mayChange]="takeFirstPartner"
        />
        <app-select-row
          label="STIRRERS.VIEW_DETAILS.ASSIGNED_INDEX"
          [field]="form.assignedIndex"
          [choices]="partners()"
        />
        <app-number-row label="STIRRERS.VIEW_DETAILS.LEAD_TIME" unit="s" [field]="form.leadTime" />
      </app-row-group>

      <app-row-group heading="STIRRERS.VIEW_DETAILS.GROUPS.AUTO">
        <app-number-row label="STIRRERS.VIEW_DETAILS.CYCLES_PER_DAY" [field]="form.CyclesPerDay" />
        <app-number-row label="STIRRERS.VIEW_DETAILS.CYCLES_DURATION" unit="s" [field]="form.cyclesDuration" />
        <app-select-row label="STIRRERS.VIEW_DETAILS.SPEED" [field]="form.Speed" [choices]="speeds" />
      </app-row-group>
    </app-settings-form>
  `,
})
export class StirrerDetailsPage extends DetailsPage<StirrerPara> {
  private readonly device = inject(DEVICE);
  private readonly lists = inject(ResourceLists);
  protected readonly editor = inject(StirrerEditor);
  protected readonly form = this.editor.form;

  private readonly isDoser = isDosingPump(this.device);
  protected readonly activationHeading = `${GROUPS}.${this.isDoser ? 'ACTIVATEDBY_DOSINGPUMP' : 'ACTIVATEDBY_BOTH'}`;
  protected readonly activations: readonly Choice<ActivatedBy>[] = [
    { value: ActivatedBy.Nothing, text: `${ACTIVATED_BY}.NOTHING` },
    { value: ActivatedBy.DosingPump, text: `${ACTIVATED_BY}.DOSING_PUMP` },
    ...(this.isDoser ? [] : [{ value: ActivatedBy.SwitchChannel, text: `${ACTIVATED_BY}.SWITCH` }]),
  ];
  protected readonly models = countedChoices([0, 1]);
  protected readonly speeds = this.editor.speeds.map((value) => ({ value, text: `${value}` }));

  private readonly activatedBy = computed(() => this.editor.copy().activatedBy);
  /** The dosing pumps or switch channels that it can run with: their numbers at once, and their names as soon as these are read. */
  protected readonly partners = readBeside(
    toObservable(this.activatedBy).pipe(
      switchMap((activatedBy) => {
        const kind = PARTNERS[activatedBy];
        return kind ? concat(this.lists.unnamed(this.device, kind), this.lists.of(this.device, kind)) : of([]);
      }),
      map((partners) =>
        partners.map(({ index: value, description }) => ({ value, text: `${value + 1} ${description}` })),
      ),
    ),
    [],
  );

  /** Of the pumps or sockets that are offered now. */
  protected readonly takeFirstPartner = (): Promise<boolean> => {
    this.form.assignedIndex().controlValue.set(0);
    return Promise.resolve(true);
  };
}
