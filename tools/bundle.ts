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

/** The desktop host: an entry file, its preload script and what the stand-in adds to every page. */
export function hostJobs(folder: string, standIn: boolean, entry = 'src/host/main.ts'): BuildOptions[] {
  const electron = standIn ? { alias: { electron: './electron-standin/main.ts' } } : {};
  const jobs: BuildOptions[] = [
    { ...node, ...electron, entryPoints: [entry], outfile: `${folder}/main.js` },
    {
      ...node,
      entryPoints: ['src/host/contacts/database/worker.ts'],
      outfile: `${folder}/contacts-worker.js`,
    },
    { ...node, entryPoints: ['src/host/headsets/worker.ts'], outfile: `${folder}/headset-worker.js` },
    // A sandboxed preload script has to be CommonJS.
    {
      ...node,
      entryPoints: ['src/host/preload.ts'],
      format: 'cjs',
      external: ['electron'],
      sourcemap: 'inline',
      outfile: `${folder}/preload.cjs`,
    },
  ];
  if (!standIn) return jobs;
  const page: BuildOptions = {
    bundle: true,
    target: 'es2024',
    format: 'iife',
    globalName: 'electronInPage',
    entryPoints: ['electron-standin/page/main.ts'],
    outfile: `${folder}/page.js`,
  };
  return [...jobs, page];
}

const all: BuildOptions[] = [
  { ...node, entryPoints: ['practice-server/main.ts'], outfile: 'dist/practice-server/main.js' },
  ...hostJobs('dist/host', false),
  ...hostJobs('dist/host-standin', true),
];

const jobs = all.filter(({ entryPoints }) => existsSync((entryPoints as string[])[0]!));

/** Builds all of it once, and again at every change when asked to watch. */
export async function bundle(watch = false): Promise<void> {
  // Watching begins without waiting for its first build.
  await Promise.all(jobs.map((job) => build(job)));
  if (watch) for (const job of jobs) await (await context(job)).watch();
}

if (import.meta.main) await bundle(process.argv.includes('--watch'));
