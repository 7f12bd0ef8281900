// `npm run test:browser`: builds what the chosen tests open, then runs them.
import { spawnSync } from 'node:child_process';
import { sideBySide } from './side-by-side.mjs';

const chosen = process.argv.slice(2);
const playwright = (args, stdio) =>
  spawnSync('playwright', ['test', ...args], { stdio, shell: process.platform === 'win32' });
/** Titles of tests that open one of these pages end with its tag. */
const pages = ['cloud-page', 'device-page'].filter(
  (page) => playwright([...chosen, '--list', '--grep', `@${page}`], 'ignore').status === 0,
);

const isBuilt = await sideBySide(['ng build -c browser-tests', ...pages.map((page) => `npm run build:${page}`)]);
process.exitCode = isBuilt ? playwright(chosen, 'inherit').status : 1;
