import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('FirstRun');

/** Whether nobody has started the application here before; a file of this folder remembers it. */
export async function isFirstRun(folder: string): Promise<boolean> {
  try {
    await writeFile(join(folder, 'firstRunApp.txt'), String(Date.now()), { flag: 'wx' });
    return true;
  } catch (error) {
    const isKnown = (error as NodeJS.ErrnoException).code === 'EEXIST';
    if (!isKnown) log.reason('Remember the first start', error, { logErrorAsWarn: true })();
    return !isKnown;
  }
}
