/**
 * The way into every command: plain JavaScript, so that any Node from 20 on can begin. It installs what package-lock.json
 * asks for when that changed, then hands over to the Node that the project brings along.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const [command, ...args] = process.argv.slice(2);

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

const own = join(root, 'node_modules', '.bin', 'node');
const node = existsSync(own) ? own : process.execPath;
const wantedNode = 24;
if (node !== own && Number.parseInt(process.versions.node, 10) < wantedNode) {
  console.error(
    `Node ${wantedNode} is needed here; this is ${process.version}. Install it from nodejs.org and try again.`,
  );
  process.exit(1);
}
const { status, signal } = spawnSync(node, [join(root, 'tools', `${command}.ts`), ...args], {
  cwd: root,
  stdio: 'inherit',
  env: {
    ...process.env,
    PATH: `${join(root, 'node_modules', '.bin')}${process.platform === 'win32' ? ';' : ':'}${process.env.PATH}`,
  },
});
process.exit(status ?? (signal ? 130 : 1));
