import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const SystemPage = page('system', () => import('./pages/system').then((m) => m.SystemPage));
