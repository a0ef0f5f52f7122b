/** Builds everything, starts the practice server and opens the application against it; `--desktop` opens the desktop application, `--callers=20` lets customers call the team all day. */
import { spawn } from 'node:child_process';
import { startPracticeServer } from './practice-server.ts';
import { findBrowser } from './programs.ts';
import { run } from './run-command.ts';

await run('npm', ['run', '-s', 'build']);
const callers = process.argv.filter((argument) => argument.startsWith('--callers='));
const { url } = await startPracticeServer(['--pages=dist/ui', ...callers]);

const canShow = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
const browser = findBrowser();
if (!canShow) console.log(`There is no screen here: open ${url} in a browser that reaches this machine.`);
else if (process.argv.includes('--desktop')) {
  const contacts = 'practice-server/contacts-of-this-computer.json';
  spawn('node', ['dist/host-standin/main.js', `--server=${url}`, `--contacts=${contacts}`], {
    stdio: 'inherit',
  });
} else if (browser) spawn(browser, [`--app=${url}`], { stdio: 'ignore', detached: true }).unref();
else console.log(`No browser was found: open ${url} in yours, or name its program in the setting CHROMIUM.`);
