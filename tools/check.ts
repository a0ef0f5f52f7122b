/**
 * Type checks. The native compiler takes a second for all code; templates need Angular's own, which is slow, so it runs
 * only when the user interface differs from what everybody has, or with `--all`.
 */
import { execFileSync } from 'node:child_process';
import { runForCode } from './run-command.ts';

const native = 'node_modules/typescript-native/bin/tsc';

function types(project: string): Promise<number> {
  const state = `dist/types/${project}.tsbuildinfo`;
  return runForCode('node', [native, '-p', `${project}.json`, '--incremental', '--tsBuildInfoFile', state]);
}

function userInterfaceChanged(): boolean {
  try {
    const git = (...args: string[]) => execFileSync('git', args, { encoding: 'utf8', stdio: 'pipe' });
    const changed = git('diff', '--name-only', 'origin/main', '--', 'src/ui', 'src/features', 'src/shell');
    return (
      `${changed}${git('ls-files', '--others', '--exclude-standard', 'src/ui', 'src/features', 'src/shell')}`.trim() !==
      ''
    );
  } catch {
    return true;
  }
}

const checks = [types('tsconfig'), types('tsconfig.plain')];
if (process.argv.includes('--all') || userInterfaceChanged()) {
  checks.push(runForCode('ngc', ['-p', 'tsconfig.templates.json', '--noEmit']));
}
const codes = await Promise.all(checks);
process.exitCode = Math.max(...codes);
