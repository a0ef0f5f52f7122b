/** Builds the whole application into dist/; the pages only when something they are made of has changed. */
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { bundle } from './bundle.ts';
import { mergeChunks } from './merge-chunks.ts';
import { run } from './run-command.ts';

const stamp = 'dist/ui/.sources';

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
  const wanted = sources();
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  rmSync(stamp, { force: true });
  // `npm run check` looks at the types, more quickly.
  const define = `--define=buildRevision=${JSON.stringify(revision())}`;
  const settings = { NG_BUILD_TYPE_CHECK: '0', NG_BUILD_OPTIMIZE_CHUNKS: 'false' };
  await run('ng', ['build', '--progress=false', define], settings);
  await mergeChunks('dist/ui');
  writeFileSync(stamp, wanted);
}

await Promise.all([pages(), bundle()]);
