import { mkdirSync, readFileSync, rmSync, watch, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/**
 * One running program for each user-data folder. A later one leaves its arguments in a file, all of it without
 * waiting, as the caller wants to know at once whether it may go on.
 */
export function lockInstance(
  userData: string,
  onSecond: (args: string[], workingDirectory: string) => void,
): boolean {
  const folder = join(userData, 'instance');
  const owner = join(folder, 'pid');
  const message = join(folder, 'second-start');
  mkdirSync(folder, { recursive: true });
  if (isRunning(owner)) {
    writeFileSync(message, JSON.stringify([process.argv, process.cwd()]));
    return false;
  }

  writeFileSync(owner, String(process.pid));
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }));
  watch(folder, { persistent: false }, () => {
    try {
      const [args, workingDirectory] = JSON.parse(readFileSync(message, 'utf8'));
      rmSync(message);
      onSecond(args, workingDirectory);
    } catch {
      // not there, or not complete yet: its end makes another event
    }
  });
  return true;
}

function isRunning(owner: string): boolean {
  try {
    const pid = Number(readFileSync(owner, 'utf8'));
    return pid !== process.pid && process.kill(pid, 0);
  } catch {
    return false;
  }
}
