import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { app, session } from 'electron';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Reset');

/** Belongs to the company's administrators. */
const kept = 'appConfig.json';

/** Deletes what the application has kept here. What is in use stays, and the rest goes all the same. */
async function deleteFolderRecursive(path: string): Promise<void> {
  for (const name of await readdir(path)) {
    if (name === kept) continue;
    await rm(join(path, name), { recursive: true, force: true, maxRetries: 2 }).catch((error) =>
      log.reason(`Delete ${name}`, error, { logErrorAsWarn: true })(),
    );
  }
}

/** Some systems delete no file that is still open. */
export async function resetAndRestart(endServices: () => Promise<void>): Promise<void> {
  log.i('Reset and restart triggered')();
  await session.defaultSession.clearStorageData();
  await endServices();
  await deleteFolderRecursive(app.getPath('userData'));
  app.relaunch();
  app.exit();
}
