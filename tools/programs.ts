/** Finds the programs that no npm package brings along, and installs them where that needs no question. */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const browsers = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'];

const elsewhere = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/** The browser named in the setting CHROMIUM, or one that is installed. */
export function findBrowser(): string | undefined {
  const { CHROMIUM } = process.env;
  if (CHROMIUM) return existsSync(CHROMIUM) ? CHROMIUM : undefined;
  return findOnPath(browsers) ?? elsewhere.find((file) => existsSync(file));
}

/** Its package alone holds only types: the program comes with `npx install-electron`. */
export function findElectron(): string | undefined {
  const folder = 'node_modules/electron';
  const name = join(folder, 'path.txt');
  const program = existsSync(name) ? join(folder, 'dist', readFileSync(name, 'utf8')) : '';
  return existsSync(program) ? program : undefined;
}

/** Like `findBrowser`, but installs one if need be, or ends the process and says what is missing. */
export function needBrowser(): string {
  if (!findBrowser() && !process.env.CHROMIUM) install(['chromium']);
  return (
    findBrowser() ??
    fail('No browser was found. Install Chromium or Chrome, or name its program in the setting CHROMIUM.')
  );
}

/** The tests of the desktop application draw their windows on a display of their own. */
export function needDisplayTools(): void {
  const missing = () => ['Xvfb', 'openbox'].filter((program) => !findOnPath([program]));
  if (process.platform !== 'linux' || !missing().length) return;
  install(missing().map((program) => program.toLowerCase()));
  if (missing().length) fail(`The tests need ${missing().join(' and ')}. Install them and try again.`);
}

function findOnPath(names: readonly string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names
    .flatMap((name) => folders.map((folder) => join(folder, name)))
    .find((file) => existsSync(file));
}

/** Works on Debian and its relatives, for root and for whoever may use sudo without a password. */
function install(packages: readonly string[]): void {
  if (!findOnPath(['apt-get'])) return;
  const sudo = process.getuid?.() === 0 ? [] : ['sudo', '-n'];
  const apt = (...args: string[]) => {
    const [program = '', ...rest] = [...sudo, 'apt-get', '-qq', ...args];
    return spawnSync(program, rest, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  };
  console.log(`Installing ${packages.join(' and ')} …`);
  apt('update');
  apt('install', '-y', ...packages);
}

function fail(message: string): never {
  console.error(message);
  process.exit(1);
}
