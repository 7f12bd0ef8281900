/*
 * Draws a button for each light scene it is given, and describes to the dashboard where these
 * records come from. `lightscenesOf` supplies them, and the view takes them through its `records`
 * input, which is empty until then. A scene without a description is named by its number counted
 * from 1: index 0 becomes the translated noun followed by 1.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile } from '@app/feature/tile-kind';
import { LightsceneButton } from '../light-scenes/lightscene-button';
import type { LightscenePara } from '../light-scenes/lightscene-codes';
import { lightscenesOf } from '../light-scenes/lightscene.provider';

/** The light scenes, each a button. */
@Component({
  selector: 'app-lightscenes-tile',
  imports: [LightsceneButton, TranslatePipe],
  template: `
    @for (scene of records(); track scene.resourceIndex) {
      <app-lightscene-button
        [scene]="scene"
        [name]="scene.description || ('LIGHT_SCENARIOS.LIGHT_SCENARIO' | translate) + ' ' + (scene.resourceIndex + 1)"
      />
    }
  `,
  host: { class: 'tile-buttons' },
})
export class LightscenesTile {
  readonly records = input<readonly LightscenePara[]>([]);
}

export const lightscenesTile: Tile<LightscenePara> = {
  view: LightscenesTile,
  source: {
    group: 4,
    resources: lightscenesOf,
    noun: 'LIGHT_SCENARIOS.LIGHT_SCENARIO',
    // The description goes along as it is; the numbered fallback is made only in the view.
    item: ({ description }) => ({ subName: description, visible: true }),
  },
};
