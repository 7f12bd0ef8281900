import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const TubeVolumeModal = page('tube-volume-modal', () =>
  import('./parts/tube-volume-modal').then((m) => m.TubeVolumeModalPage),
);
