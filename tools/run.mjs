/** The way into most commands: brings the packages up to date, then hands over to the Node that the project brings along. */
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import './packages.mjs';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const [command, ...args] = process.argv.slice(2);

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
