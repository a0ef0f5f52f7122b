/** Installs what package-lock.json asks for when that has changed. Plain JavaScript, so that any Node from 20 on can begin. */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');

const wanted = readFileSync(join(root, 'package-lock.json'), 'utf8');
const stamp = join(root, 'node_modules', '.installed-lock.json');
if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== wanted) {
  console.log('Installing packages …');
  // Bringing an installation up to date is much quicker than a new one.
  const way = existsSync(join(root, 'node_modules')) ? 'install' : 'ci';
  const install = spawnSync('npm', [way, '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (install.status !== 0) {
    console.error(
      'The packages could not be installed. npm says why above; a missing network is the usual reason.',
    );
    process.exit(1);
  }
  rmSync(stamp, { force: true }); // a copy of node_modules may share the file
  writeFileSync(stamp, wanted);
}
