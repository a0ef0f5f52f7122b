import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { promisify } from 'node:util';
import { getLogger } from '#foundation/contract/logging';
import { jabraRule } from '../contract/device-rules';

const checkMsecs = 60_000;

const log = getLogger('DeviceRules');

/** Programs that ask for the administrator's password in a window, with what stands before the command. */
const runners: readonly (readonly [path: string, args: (command: string) => readonly string[]])[] = [
  ['/usr/bin/pkexec', (command) => ['/bin/sh', '-c', command]],
  ['/usr/bin/kdesu', (command) => ['-c', command]],
];

let checked: { readonly at: number; readonly exists: boolean } | undefined;

/** Linux keeps these headsets to itself until a rule lets users reach them. */
export function checkJabraUdev(now = Date.now()): boolean {
  if (!checked || now - checked.at >= checkMsecs) checked = { at: now, exists: existsSync(jabraRule.path) };
  return checked.exists;
}

export async function enableJabraUdev(): Promise<boolean> {
  const runner = process.platform === 'linux' && runners.find(([path]) => existsSync(path));
  if (!runner) return false;
  const [path, args] = runner;
  const command = `printf '%s\\n' '${jabraRule.text}' > ${jabraRule.path} && udevadm control --reload`;
  await promisify(execFile)(path, args(command));
  checked = undefined;
  log.i('The device rule was installed')();
  return true;
}
