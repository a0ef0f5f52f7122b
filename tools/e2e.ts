/** Browser tests on a fresh build; words behind the command choose files by name. */
import { needBrowser, needDisplayTools } from './programs.ts';
import { run } from './run-command.ts';

const CHROMIUM = needBrowser();
needDisplayTools();
await run('npm', ['run', '-s', 'build']);
await run('vitest', ['run', '--project=e2e', ...process.argv.slice(2)], { CHROMIUM });
