import { execFileSync } from 'node:child_process';

/** Builds the app as it is delivered, with these options on top, and tells the folder. */
export function build(name: string, ...options: string[]): string {
  const folder = `out-bench/${name}`;
  execFileSync('ng', ['build', '--output-path', folder, ...options], { stdio: ['ignore', 'ignore', 'inherit'] });
  return `${folder}/browser`;
}
