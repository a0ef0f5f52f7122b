/**
 * Builds the whole application into dist/; the pages only when something they are made of has changed. A `--release`
 * also leaves their source maps, in a folder of their own.
 */
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  existsSync,
  globSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { basename, join } from 'node:path';
import { bundle } from './bundle.ts';
import { mergeChunks } from './merge-chunks.ts';
import { productVersion } from './product.ts';
import { run } from './run-command.ts';

/** `--pages=FOLDER` builds the pages alone, and leaves the usual ones as they are. */
const elsewhere = process.argv.find((argument) => argument.startsWith('--pages='))?.slice(8);
const folder = elsewhere ? `${elsewhere}/browser` : 'dist/ui';
const stamp = `${folder}/.sources`;
const isRelease = process.argv.includes('--release');

function sources(): string {
  const files = globSync([
    'src/{ui,features,shell,api,foundation,assets,host/contract,host/headsets/shared}/**/*.*',
    'angular.json',
    'tools/{build,merge-chunks}.ts',
    'tsconfig*.json',
    'package-lock.json',
  ]);
  const hash = createHash('sha256');
  for (const file of files.filter((name) => !/\.(spec|bench)\.ts$/.test(name)).sort()) {
    const { size, mtimeMs } = statSync(file);
    hash.update(`${file} ${size} ${mtimeMs}\n`);
  }
  return hash.digest('hex');
}

/** Empty where the sources came without their history. */
function revision(): string {
  return (
    spawnSync('git', ['log', '-1', '--abbrev=12', '--format=%h_%cd'], { encoding: 'utf8' }).stdout?.trim() ??
    ''
  );
}

async function pages(): Promise<void> {
  const wanted = `${sources()}${isRelease ? ' release' : ''}`;
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  rmSync(stamp, { force: true });
  // `npm run check` looks at the types, more quickly.
  const define = `--define=buildRevision=${JSON.stringify(revision())}`;
  const settings = { NG_BUILD_TYPE_CHECK: '0', NG_BUILD_OPTIMIZE_CHUNKS: 'false' };
  const configuration = isRelease ? ['--configuration=release'] : [];
  const place = elsewhere ? [`--output-path=${elsewhere}`] : [];
  await run('ng', ['build', '--progress=false', define, ...configuration, ...place], settings);
  await mergeChunks(folder);
  if (isRelease) setMapsAside('dist/ui', 'browser');
  writeFileSync(stamp, wanted);
}

/** Nobody but the developers gets them; the analyser of error reports looks for folders of these names on their server. */
function setMapsAside(scripts: string, target: string): void {
  const folder = `dist/sourcemaps_${productVersion()}_${target}`;
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder);
  for (const map of globSync(`${scripts}/*.map`)) renameSync(map, join(folder, basename(map)));
}

async function host(): Promise<void> {
  await bundle();
  const systems: Partial<Record<NodeJS.Platform, string>> = {
    win32: 'Windows_x64',
    darwin: `macOS_${process.arch}`,
  };
  if (isRelease) setMapsAside('dist/host', `desktop_${systems[process.platform] ?? 'Linux_x64'}`);
}

await Promise.all([pages(), elsewhere ? undefined : host()]);
