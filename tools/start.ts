/**
 * Builds everything, starts the practice server and opens the application against it; `--desktop` opens the desktop
 * application. What else is given goes to the server: `--port`, `--callers=20`, `--colleagues=5000`.
 */
import { spawn } from 'node:child_process';
import { freePort, startPracticeServer } from './practice-server.ts';
import { findBrowser, findElectron } from './programs.ts';
import { run } from './run-command.ts';

const given = process.argv.slice(2);
const options = given.filter((argument) => argument !== '--desktop');

await run('npm', ['run', '-s', 'build']);
const port = options.some((option) => option.startsWith('--port=')) ? [] : [`--port=${await freePort()}`];
const { url } = await startPracticeServer(['--pages=dist/ui', ...port, ...options]);

const canShow = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
const browser = findBrowser();
if (!canShow) console.log(`There is no screen here: open ${url} in a browser that reaches this machine.`);
else if (given.includes('--desktop')) {
  const contacts = 'practice-server/contacts-of-this-computer.json';
  const electron = findElectron();
  const program = electron ? [electron, '.'] : ['node', 'dist/host-standin/main.js'];
  const [command = '', ...args] = [...program, `--server=${url}`, `--contacts=${contacts}`];
  spawn(command, args, { stdio: 'inherit' });
} else if (browser) spawn(browser, [`--app=${url}`], { stdio: 'ignore', detached: true }).unref();
else console.log(`No browser was found: open ${url} in yours, or name its program in the setting CHROMIUM.`);
