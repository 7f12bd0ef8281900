// Packs a built page into the one file that a device's Wi-Fi module takes: `node tools/pack-page.mjs out-device-page`.
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { rolldown } from 'rolldown';

const PACKED = 'index.html.gz';
/** Stays beside the page: whoever passes it on owes them. */
const LICENSES = '3rdpartylicenses.txt';

const folder = process.argv[2];
const read = (file) => readFileSync(join(folder, file), 'utf8');

/** A worker can't start from within a page: it gets an address made from its text. */
const workers = {
  name: 'workers',
  transform: (code) =>
    code.replace(
      /new URL\(.(worker-[\w-]+\.js).,\s*import\.meta\.url\)/g,
      (_, file) => `URL.createObjectURL(new Blob([${JSON.stringify(read(file))}],{type:'text/javascript'}))`,
    ),
};

/** A script with all that it loads; what it would load later still runs only then. */
async function whole(file) {
  const bundle = await rolldown({ input: join(folder, file), plugins: [workers] });
  const { output } = await bundle.generate({ codeSplitting: false, minify: true });
  // Only within texts and patterns, where it means the same; as it was it could end the script.
  return output[0].code.replace(/<(?=!--|\/?script)/gi, String.raw`\x3C`);
}

let html = read('index.html');
const put = (old, now) => (html = html.replace(old, () => now));

const hashes = [];
for (const [tag, file] of html.matchAll(/<script[^>]* src="(.+?)".*?<\/script>/g)) {
  const code = await whole(file);
  hashes.push(`'sha256-${createHash('sha256').update(code).digest('base64')}'`);
  put(tag, `<script${tag.includes('type="module"') ? ' type="module"' : ''}>${code}</script>`);
}
for (const [tag, file] of html.matchAll(/<link rel="stylesheet" href="(.+?)".*?>/g))
  put(tag, `<style>${read(file)}</style>`);
for (const [address, file] of html.matchAll(/(?<=<link rel="icon" href=")(.+?)(?=")/g))
  put(address, `data:image/svg+xml;base64,${Buffer.from(read(file)).toString('base64')}`);
put("default-src 'self';", `default-src 'self'; script-src ${hashes.join(' ')}; worker-src blob:;`);

for (const file of readdirSync(folder)) if (file !== LICENSES) rmSync(join(folder, file), { recursive: true });
writeFileSync(join(folder, PACKED), gzipSync(html, { level: 9 }));
