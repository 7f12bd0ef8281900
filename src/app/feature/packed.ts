import type { CodeDataPair } from '@core/link/code-data-pair';

/** Of a number its lowest bit, and how many it takes; of a flag its only bit. */
type Place<Value> = Value extends boolean ? number : readonly [lowest: number, bits: number];

type Places<R> = { readonly [F in keyof R as R[F] extends boolean | number | null ? F : never]?: Place<R[F]> };

/**
 * For a row whose code packs several fields into one word: `packed<Pump>({ speed: [0, 4], runsAlone: 10 })`. All other bits are
 * written as 0.
 */
export function packed<R>(places: Places<R>) {
  const parts = (Object.keys(places) as (keyof R & string)[]).map((field) => {
    const place = places[field] as Place<boolean> | Place<number>;
    const [lowest, bits] = typeof place === 'number' ? [place, 1] : place;
    return { field, lowest, mask: 2 ** bits - 1, isFlag: typeof place === 'number' };
  });
  return {
    fields: parts.map(({ field }) => field),
    read({ data = 0 }: CodeDataPair) {
      const values = parts.map(({ field, lowest, mask, isFlag }) => {
        const value = (data >> lowest) & mask;
        return [field, isFlag ? value === 1 : value];
      });
      return Object.fromEntries(values) as Partial<R>;
    },
    write: (record: R) =>
      parts.reduce((word, { field, lowest, mask }) => word | ((Number(record[field]) & mask) << lowest), 0),
  };
}
