import { page } from '@app/navigation/page';

export const ListPage = page('test-list', () => import('./list').then((m) => m.List));
export const DetailsPage = page('test-details', () => import('./details').then((m) => m.Details));
export const GroupPage = page('test-group', () => import('./group').then((m) => m.Group));
export const PickModal = page('test-pick', () => import('./pick').then((m) => m.Pick));

/** What the guard of the next page answers, after a while. */
export const guard = { answer: true };
export const GuardedPage = page(
  'test-guarded',
  () => import('./list').then((m) => m.List),
  () => new Promise<boolean>((resolve) => setTimeout(() => resolve(guard.answer), 200)),
);
