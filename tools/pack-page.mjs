// Packs a built page into the one file that a device's Wi-Fi module takes: `node tools/pack-page.mjs out-device-page`.
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { rolldown } from 'rolldown';
import { loadParts } from './page-parts.mjs';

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

/**
 * Only within texts, patterns and names, where it means the same. As it was a "<" could end the script, and a single letter beyond
 * ASCII would make the browser decode and keep all of the page in the slow way.
 */
const embedded = (code) =>
  code
    .replace(/<(?=!--|\/?script)/gi, String.raw`\x3C`)
    .replace(/[^\0-\x7F]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`);

const hashes = [];
const allowed = (code) => {
  hashes.push(`'sha256-${createHash('sha256').update(code).digest('base64')}'`);
  return code;
};

/**
 * A script with all that it loads. What it would load later lies behind it as plain text, which costs nothing until it is used: to
 * read 5 MB of script took a phone longer than to run the app.
 */
async function whole(file) {
  const bundle = await rolldown({ input: join(folder, file), plugins: [workers] });
  const { output } = await bundle.generate({ format: 'cjs', minify: true, chunkFileNames: '[hash].js' });
  const [start] = output;
  const chunks = new Map(output.map((chunk) => [chunk.fileName, chunk]));
  const code = ({ code }) => code.replace(/Promise\.resolve\(\)\.then\(\(\)=>require\((.+?)\)\)/g, 'load($1)');
  // In brackets, it is read once, and not twice.
  const define = (chunk) =>
    `parts["./${chunk.fileName}"]=(function(exports,require,load){"use strict";${code(chunk)}})`;
  const later = [];
  const add = (chunk) => {
    if (!chunks.delete(chunk.fileName)) return;
    for (const name of chunk.imports) if (chunks.has(name)) add(chunks.get(name));
    later.push(`<script type="text/plain" id="./${chunk.fileName}">${allowed(embedded(define(chunk)))}</script>`);
  };
  chunks.delete(start.fileName);
  // The page still arrives while it starts. What the start needs is among the small ones.
  for (const chunk of output.toSorted((one, other) => one.code.length - other.code.length)) add(chunk);
  const first = `const parts={};${define(start)};(${loadParts})(parts)("./${start.fileName}")`;
  return `<script>${allowed(embedded(first))}</script>${later.join('')}`;
}

let html = read('index.html');
const put = (old, now) => (html = html.replace(old, () => now));

for (const [tag, file] of html.matchAll(/<script[^>]* src="(.+?)".*?<\/script>/g))
  put(tag, tag.includes('type="module"') ? await whole(file) : `<script>${allowed(embedded(read(file)))}</script>`);
for (const [tag, file] of html.matchAll(/<link rel="stylesheet" href="(.+?)".*?>/g))
  put(tag, `<style>${read(file)}</style>`);
for (const [address, file] of html.matchAll(/(?<=<link rel="icon" href=")(.+?)(?=")/g))
  put(address, `data:image/svg+xml;base64,${Buffer.from(read(file)).toString('base64')}`);
put("default-src 'self';", `default-src 'self'; script-src ${hashes.join(' ')}; worker-src blob:;`);

for (const file of readdirSync(folder)) if (file !== LICENSES) rmSync(join(folder, file), { recursive: true });
writeFileSync(join(folder, PACKED), gzipSync(html, { level: 9 }));
