import { session } from 'electron';

/** Writes what the pages keep, such as the login's cookie, to disk: a crash would take the last minutes along. */
export async function flushStorageData(reason: string): Promise<void> {
  try {
    session.defaultSession.flushStorageData();
    await session.defaultSession.cookies.flushStore();
  } catch (error) {
    console.warn(`Cookie store flush for ${reason} failed`, error);
  }
}
