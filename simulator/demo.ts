import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { parseArgs } from 'node:util';
import { developmentServer } from './development-server';
import { CLOUD_PAGE, Fleet } from './fleet';
import { listen, LOOPBACK } from './servers';

// Starts the simulated devices and serves the app beside them: as it is being worked on, or with `--built out-app` as the
// browser tests use it.

const {
  values: { built: folder, hosts },
} = parseArgs({ options: { built: { type: 'string' }, hosts: { type: 'string', default: '' } } });
const port = process.env.APP_PORT ?? '4300';

checkNode();
if (folder && !existsSync(folder))
  giveUp(`There is no built app in "${folder}". Build it first: npx ng build -c browser-tests`);

const fleet = new Fleet((mail) => console.log(mail));
await fleet.start();
if (existsSync(CLOUD_PAGE)) console.log(`The cloud's web page is at http://localhost:${fleet.cloudPort}`);
const server = developmentServer(fleet, hosts.split(',').filter(Boolean), folder);
await listen(server, Number(port)).catch(({ code }: NodeJS.ErrnoException) => {
  const reason = code === 'EADDRINUSE' ? 'is in use' : `can't be used (${code})`;
  giveUp(`Port ${port} ${reason}. Choose another one: APP_PORT=4301 npm start`);
});

if (folder) console.log(`The app runs at http://localhost:${port}`);
else await serveSources();

/** Leaves the port to Angular's server, which rebuilds the app after each edit and passes on what is meant for us. */
async function serveSources(): Promise<void> {
  await new Promise((resolve) => server.close(resolve));
  const bridgePort = await listen(server);
  const opening = canOpenBrowser() ? ['--open'] : [];
  const ng = spawn(
    process.execPath,
    [
      ...['node_modules/@angular/cli/bin/ng.js', 'serve', ...opening, '--proxy-config', 'simulator/proxy.mjs'],
      ...['--host', LOOPBACK, '--port', port],
    ],
    { stdio: 'inherit', env: { ...process.env, BRIDGE_PORT: String(bridgePort) } },
  );
  process.once('SIGTERM', () => ng.kill());
  const [exitCode] = await once(ng, 'exit');
  process.exit(exitCode ?? 0);
}

/** Without it Angular's server would print a stack trace in place of its address alone. */
function canOpenBrowser(): boolean {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return process.platform !== 'linux' || folders.some((folder) => existsSync(join(folder, 'xdg-open')));
}

function checkNode(): void {
  const { engines } = JSON.parse(readFileSync('package.json', 'utf8'));
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  const [wantedMajor, wantedMinor] = engines.node.replace('>=', '').split('.').map(Number);
  if (major > wantedMajor || (major === wantedMajor && minor >= wantedMinor)) return;
  giveUp(
    `Node ${wantedMajor}.${wantedMinor} is needed, not ${process.versions.node}. It comes along with: npm install`,
  );
}

/** Ends with one sentence that tells what to do. */
function giveUp(advice: string): never {
  console.error(advice);
  process.exit(1);
}
