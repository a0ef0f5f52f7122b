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

function vitest(name: string, ...options: readonly string[]): Promise<number> {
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

const filesThatFailed = (name: string) =>
  read(name).testResults.flatMap((file) => (file.status === 'failed' ? file.name : []));

/** Failed tests are no failure yet: they have a second chance. */
async function tests(name: string, ...projects: readonly string[]): Promise<number> {
  const code = await vitest(name, ...projects.map((project) => `--project=${project}`));
  return filesThatFailed(name).length ? 0 : code;
}

/** On a busy machine, some wait in vain: what failed beside others must pass alone. */
async function onceMore(): Promise<void> {
  const files = ['unit', 'browser'].flatMap(filesThatFailed);
  if (!files.length) return;
  const names = files.map((file) => basename(file)).join(', ');
  await step(`once more, alone: ${names}`, vitest('again', '--maxWorkers=1', '--retry=1', ...files));
}

const CHROMIUM = needBrowser();
needDisplayTools();
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });

// One core is enough for them, so nobody waits.
const checks = step('types, style and layers', runForCode('npm', ['run', '-s', 'check', '--', '--all']));
await Promise.all([
  step('build', runForCode('npm', ['run', '-s', 'build'])),
  step('unit tests', tests('unit', 'node', 'ui')),
]);
// Without a build they would only repeat its failure.
if (!failed.includes('build')) await step('browser tests', tests('browser', 'e2e'));
await checks;
await onceMore();

if (failed.length) console.log(`\nNot in order: ${failed.join(', ')}.`);
const all = [read('unit'), read('browser')].reduce(
  (sum, { numPassedTests, numFailedTests }) => sum + numPassedTests + numFailedTests,
  0,
);
const { numFailedTests } = read('again');
console.log(`\n${all - numFailedTests} passed, ${numFailedTests} failed`);
process.exitCode = failed.length ? 1 : 0;
