// Run before `npm start` and `npm test`: installs what the project needs and the machine lacks.
import { execFileSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const run = (command, ...args) =>
  execFileSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
const changed = (path) => (existsSync(path) ? statSync(path).mtimeMs : 0);

// What runs later brings its own Node; installing it takes one that isn't too old.
if (Number.parseInt(process.versions.node) < 20) {
  console.error(`Node 20 or newer is needed, not ${process.versions.node}. Get it from nodejs.org.`);
  process.exit(1);
}

// npm writes node_modules/.package-lock.json at the end of every complete install.
if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) run('npm', 'ci', '--loglevel=error');

if (process.argv.includes('--browser')) {
  const { chromiumPath } = await import('./chromium.mjs');
  if (!chromiumPath()) {
    const onPath = (name) => process.env.PATH.split(delimiter).some((folder) => existsSync(join(folder, name)));
    try {
      if (process.getuid?.() === 0 && onPath('apt-get')) {
        run('apt-get', 'update', '-qq');
        run('apt-get', 'install', '-y', '-qq', 'chromium');
      } else {
        run('npx', 'playwright', 'install', 'chromium');
      }
    } catch {
      console.error('Chromium is missing and could not be installed. Install it, or name it in CHROMIUM_PATH.');
      process.exit(1);
    }
  }
}
