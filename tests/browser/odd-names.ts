import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import type { Page } from '@playwright/test';
import type { OwnDevice } from './own-device';

/** As markup, these names would be elements of this class. */
export const PLANTED = '.planted';
export const isOddName = (text: string): boolean => text.includes('planted');
const planted = (name: string) => `<b class=planted>${name}`;

/** What people call a device, or a category of its logbook: they write in any language, and as much as they like. */
export const ODD_NAME = planted('Аквариум 珊瑚礁 الشعاب المرجانية');

/** Gives such names to all that a large controller names itself, with as many letters as it holds, and to what the cloud has of it. */
export async function giveOddNames({ request }: Page, { entry, tell }: OwnDevice): Promise<void> {
  const { CODE_MEDRIX4_DESCRIPTIONS_START: first, CODE_MEDRIX4_DESCRIPTIONS_END: last } = CODES;
  const set: Record<number, string> = {};
  // Every fourth has none.
  for (let i = 0; first + i <= last; i++) set[first + i] = i % 4 === 3 ? '' : planted(`Überlaufrohr ${10 + (i % 90)}`);
  await tell({ set });

  const Comment = JSON.stringify({ blob: { Comment: ODD_NAME, Title: ODD_NAME, State: 1, DurationInMinutes: 30 } });
  const written = [{ SourceID: 32769, Timestamp: Math.floor(Date.now() / 1000) - 3600, Comment }];
  const categories = { 32768: ODD_NAME, 32769: planted('Diary'), 32770: planted('水') };
  const devices = { [entry.cloudId]: { displayName: ODD_NAME } };
  await request.post('/control/cloud', { data: { devices, logbooks: { [entry.cloudId]: { categories, written } } } });
}
