/** All checks and all tests; the last line counts them. */
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { needBrowser, needDisplayTools } from './programs.ts';
import { runForCode } from './run-command.ts';

const results = 'dist/results';
const failed: string[] = [];

async function step(name: string, work: Promise<number>): Promise<void> {
  const start = performance.now();
  const code = await work;
  const seconds = ((performance.now() - start) / 1000).toFixed(0);
  console.log(`${code === 0 ? 'ok' : 'FAILED'}: ${name} (${seconds} s)`);
  if (code !== 0) failed.push(name);
}

function tests(name: string, projects: readonly string[], env: NodeJS.ProcessEnv = {}): Promise<number> {
  const options = ['--reporter=dot', '--reporter=json', `--outputFile.json=${join(results, `${name}.json`)}`];
  return runForCode('vitest', ['run', ...projects.map((project) => `--project=${project}`), ...options], env);
}

function count(name: string): { passed: number; failed: number } {
  try {
    const report = JSON.parse(readFileSync(join(results, `${name}.json`), 'utf8'));
    return { passed: report.numPassedTests, failed: report.numFailedTests };
  } catch {
    return { passed: 0, failed: 0 };
  }
}

const CHROMIUM = needBrowser();
needDisplayTools();
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });

await Promise.all([
  step('types', runForCode('npm', ['run', '-s', 'check', '--', '--all'])),
  step('style and layers', runForCode('npm', ['run', '-s', 'lint'])),
  step('build', runForCode('npm', ['run', '-s', 'build'])),
]);
await step('unit tests', tests('unit', ['node', 'ui'], { CHROMIUM }));
// Without a build the browser tests would only repeat its failure.
if (!failed.includes('build')) await step('browser tests', tests('e2e', ['e2e'], { CHROMIUM }));

if (failed.length) console.log(`\nNot in order: ${failed.join(', ')}.`);
const all = [count('unit'), count('e2e')];
const sum = (key: 'passed' | 'failed') => all.reduce((total, one) => total + one[key], 0);
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed`);
process.exitCode = failed.length ? 1 : 0;
