import { Component } from '@angular/core';
import { ListContent } from '@app/feature/list-content';
import { ListPagesBar } from '@app/feature/list-pages-bar';
import { RecordList } from '@app/feature/record-list';
import { LevelControlRow } from '../level-control-row';
import { levelControlsOf } from '../level.provider';
import { LevelControlsSettingsPage } from '../pages';

/** The level controls of a device, with what they do now. */
@Component({
  selector: 'app-level-controls',
  imports: [LevelControlRow, ListContent, ListPagesBar],
  template: `
    <app-list-pages [of]="list" />
    <app-list-content none="LEVEL_CONTROLS.NONE_INSTALLED" [of]="list">
      @for (control of list.records(); track control.resourceIndex) {
        <app-level-control-row chevron [control]="control" (details)="list.open(control)" />
      }
    </app-list-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    app-level-control-row {
      padding-inline: var(--app-pad);
    }
    app-list-content {
      --place-height: 101px;
    }
  `,
})
export class LevelControls {
  protected readonly list = new RecordList(levelControlsOf, {
    details: LevelControlsSettingsPage,
    pageSize: 6,
  });
}
