import { urls } from './urls';

interface Texts {
  [key: string]: string | Texts;
}

const merge = (into: Texts, from: Texts): Texts => {
  for (const [key, value] of Object.entries(from))
    into[key] = typeof value === 'string' ? value : merge({ ...(into[key] as Texts | undefined) }, value);
  return into;
};

/** One language's texts out of the files of their owners, and the web addresses. Files may share a group of keys. */
export const dictionary = (site: Parameters<typeof urls>[0], ...files: Texts[]): Texts =>
  [...files, { URLS: urls(site) }].reduce(merge, {});
