import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';

it('lists every feature', () => {
  const list = readFileSync('src/features/index.ts', 'utf8');
  const given = readdirSync('src/features').filter((folder) => existsSync(`src/features/${folder}/index.ts`));
  expect(given.filter((folder) => !list.includes(`'./${folder}'`))).toEqual([]);
});
