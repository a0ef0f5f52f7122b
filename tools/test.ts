/** All checks and all tests; the last line counts them. */
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { basename, join } from 'node:path';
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

interface Report {
  numPassedTests: number;
  numFailedTests: number;
  testResults: { name: string; status: 'passed' | 'failed' }[];
}

function tests(name: string, options: readonly string[]): Promise<number> {
  const report = ['--reporter=dot', '--reporter=json', `--outputFile.json=${join(results, `${name}.json`)}`];
  return runForCode('vitest', ['run', ...options, ...report], { CHROMIUM });
}

function read(name: string): Report {
  try {
    return JSON.parse(readFileSync(join(results, `${name}.json`), 'utf8'));
  } catch {
    return { numPassedTests: 0, numFailedTests: 0, testResults: [] };
  }
}

/** Real browsers keep real time: what failed beside others has a second chance alone, and must use it. */
async function browserTests(): Promise<number> {
  const code = await tests('e2e', ['--project=e2e']);
  const failed = read('e2e').testResults.filter(({ status }) => status === 'failed');
  if (!failed.length) return code;
  console.log(`Once more, one after the other: ${failed.map(({ name }) => basename(name)).join(', ')}`);
  return tests('e2e-again', [
    '--project=e2e',
    '--maxWorkers=1',
    '--retry=1',
    ...failed.map(({ name }) => name),
  ]);
}

/** Of a file that ran twice, the second run counts. */
function count(): { passed: number; failed: number } {
  const [unit, first, second] = [read('unit'), read('e2e'), read('e2e-again')];
  const failed = second.testResults.length ? second.numFailedTests : first.numFailedTests;
  const all = [unit, first].reduce(
    (sum, { numPassedTests, numFailedTests }) => sum + numPassedTests + numFailedTests,
    0,
  );
  return { passed: all - unit.numFailedTests - failed, failed: unit.numFailedTests + failed };
}

const CHROMIUM = needBrowser();
needDisplayTools();
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });

await Promise.all([
  step('types', runForCode('npm', ['run', '-s', 'check', '--', '--all'])),
  step('style and layers', runForCode('npm', ['run', '-s', 'lint'])),
  step('build', runForCode('npm', ['run', '-s', 'build'])),
  step('unit tests', tests('unit', ['--project=node', '--project=ui'])),
]);
// Without a build the browser tests would only repeat its failure.
if (!failed.includes('build')) await step('browser tests', browserTests());

if (failed.length) console.log(`\nNot in order: ${failed.join(', ')}.`);
const { passed, failed: failures } = count();
console.log(`\n${passed} passed, ${failures} failed`);
process.exitCode = failed.length ? 1 : 0;
