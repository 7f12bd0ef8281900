// Runs commands at the same time and prints what the failed ones said: `node tools/side-by-side.mjs "eslint ." "tsc"`.
import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';

const run = (command) =>
  new Promise((resolve) => {
    const output = [];
    const started = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'] });
    for (const stream of [started.stdout, started.stderr]) stream.on('data', (part) => output.push(part));
    started.on('close', (code) => resolve({ command, code, output: Buffer.concat(output).toString() }));
  });

export async function sideBySide(commands) {
  const ended = await Promise.all(commands.map(run));
  const failed = ended.filter(({ code }) => code);
  for (const { command, output } of failed) console.error(`\n${command}\n${output}`);
  return failed.length === 0;
}

if (process.argv[1] === fileURLToPath(import.meta.url))
  process.exitCode = (await sideBySide(process.argv.slice(2))) ? 0 : 1;
