// `npm run bench`: prints what each file in `figures` measures, and judges nothing.
import { readdirSync } from 'node:fs';

/** Measures something and tells the figures, each with its unit, by what they say. */
export type Measure = () => Promise<Record<string, string>>;

for (const file of readdirSync(new URL('figures', import.meta.url)).sort()) {
  const { measure }: { measure: Measure } = await import(`./figures/${file}`);
  for (const [name, figure] of Object.entries(await measure())) console.log(`${figure.padStart(10)}  ${name}`);
}
