import type { Resource } from '@app/feature/bound-rows';
import { namesFrom } from '@app/feature/code-row';
import type { Table } from '@app/feature/device-resources';
import { GENERIC_DEFS } from '@core/model/codes/generic-defs';
import type { QuarvDevice } from '@core/model/quarv-device';

export type PercentField = `percent${number}`;

/**
 * A state of the light that a device can take on for a while. Each illumination channel has a field of its own, counted from 0: how
 * bright it is then, or null for one that isn't part of the scene.
 */
export interface LightscenePara extends Resource, Readonly<Record<PercentField, number | null>> {
  readonly description: string;
  /** Minutes, the same for all scenes; 0 for one that doesn't end by itself. */
  readonly duration: number | null;
}

const MOST_CHANNELS = 16;
const NOT_PART = 255;

export const percentFields = ({ illuminationCount }: QuarvDevice): readonly PercentField[] =>
  Array.from({ length: Math.min(illuminationCount, MOST_CHANNELS) }, (_, i): PercentField => `percent${i}`);

const isPercent = (value: number | null | undefined): value is number =>
  typeof value === 'number' && value >= 0 && value <= 100;

export function lightscenes(device: QuarvDevice): Table<LightscenePara> {
  const block = { at: 'lightScenariosResourceInfo' } as const;
  const fields = percentFields(device);
  return {
    count: 'lightScenariosResourceInfo',
    empty: { resourceIndex: 0, description: '', duration: null },
    rows: [
      { code: 'LIGHTSCENES_TIMEOUT', overview: true, field: 'duration' },
      {
        code: 'DESCRIPTIONS_START',
        at: namesFrom(GENERIC_DEFS.CODE_GENERIC_LIGHTSCENES_DESCRIPTION_OFFSET),
        overview: true,
        field: 'description',
      },
      { ...block, code: 'LIGHTSCENE1_DESCRIPTION', overview: true, field: 'description' },
      {
        ...block,
        code: 'LIGHTSCENE1_PERCENT',
        required: true,
        fields,
        read: ({ bytesData = [] }) =>
          Object.fromEntries(fields.map((field, i) => [field, isPercent(bytesData[i]) ? bytesData[i] : null])),
        write: (scene) => fields.map((field) => (isPercent(scene[field]) ? scene[field] : NOT_PART)),
      },
    ],
  };
}
