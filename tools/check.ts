/**
 * Types, style and layers. The native compiler takes a second for all code; templates need Angular's own, which is slow,
 * so it runs only when something they use differs from what everybody has, or with `--all`.
 */
import { execFileSync } from 'node:child_process';
import { runForCode } from './run-command.ts';

const native = 'node_modules/typescript-native/bin/tsc';

function types(project: string): Promise<number> {
  const state = `dist/types/${project}.tsbuildinfo`;
  return runForCode('node', [native, '-p', `${project}.json`, '--incremental', '--tsBuildInfoFile', state]);
}

const ofTemplates = ['ui', 'features', 'shell', 'api', 'foundation', 'host/contract'].map(
  (name) => `src/${name}`,
);

function templatesMayDiffer(): boolean {
  try {
    const git = (...args: string[]) =>
      execFileSync('git', [...args, ...ofTemplates], { encoding: 'utf8', stdio: 'pipe' });
    const changed = git('diff', '--name-only', 'origin/main', '--');
    return `${changed}${git('ls-files', '--others', '--exclude-standard')}`.trim() !== '';
  } catch {
    return true;
  }
}

const checks = [types('tsconfig'), types('tsconfig.plain'), runForCode('npm', ['run', '-s', 'lint'])];
if (process.argv.includes('--all') || templatesMayDiffer()) {
  checks.push(runForCode('ngc', ['-p', 'tsconfig.templates.json', '--noEmit']));
}
const codes = await Promise.all(checks);
process.exitCode = Math.max(...codes);
