import dayjs from 'dayjs';

/** What a name begins with: what the file holds, and "of". */
type Words = readonly [content: string, of: string];

/** What phones keep of a name. */
const plain = (text: string): string => text.normalize('NFD').replace(/[^A-Za-z0-9,.\-_ ]/g, '');

/**
 * The name of a backup's file, as "Settings of 2026-11-18 17-05.par". On phones it has plain letters only. Where those leave nothing of
 * the words, as in Chinese, the English ones stand in: else all files of a backup would have one name.
 */
export function getFileName(words: Words, english: Words, isOnPhone: boolean): string {
  const isReadable = !isOnPhone || /[a-z]/i.test(plain(words[0]));
  const name = `${(isReadable ? words : english).join(' ')} ${dayjs().format('YYYY-MM-DD HH-mm')}.par`;
  return isOnPhone ? plain(name) : name;
}
