/** Bundles whatever runs in Node: the desktop host, for Electron and for its stand-in, and the practice server. */
import { existsSync } from 'node:fs';
import { type BuildOptions, build, context } from 'esbuild';

const node: BuildOptions = {
  bundle: true,
  platform: 'node',
  target: 'node24',
  format: 'esm',
  sourcemap: true,
  packages: 'external',
  logLevel: 'warning',
};

const all: BuildOptions[] = [
  { ...node, entryPoints: ['practice-server/main.ts'], outfile: 'dist/practice-server/main.js' },
  { ...node, entryPoints: ['src/host/main.ts'], outfile: 'dist/host/main.js' },
  {
    ...node,
    entryPoints: ['src/host/main.ts'],
    outfile: 'dist/host-standin/main.js',
    alias: { electron: './electron-standin/main.ts' },
  },
  // A sandboxed preload script has to be CommonJS.
  {
    ...node,
    entryPoints: ['src/host/preload.ts'],
    format: 'cjs',
    external: ['electron'],
    outfile: 'dist/host/preload.cjs',
  },
];

const jobs = all.filter(({ entryPoints }) => existsSync((entryPoints as string[])[0]!));

/** Builds all of it once, and again at every change when asked to watch. */
export async function bundle(watch = false): Promise<void> {
  if (watch) for (const job of jobs) await (await context(job)).watch();
  else await Promise.all(jobs.map((job) => build(job)));
}

if (import.meta.main) await bundle(process.argv.includes('--watch'));
