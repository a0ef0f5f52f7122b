import { getLogger } from '#foundation/contract/logging';
import type { IndexedDbFactory } from '#foundation/contract/storage';
import type { KeptFile, KeptFiles } from './box-uploads';

const log = getLogger('MessageBox');

/** The browser's database takes files as they are. */
export function keepFiles(databases: IndexedDbFactory | null, appId: string): KeptFiles | undefined {
  const database = databases?.database('uploads');
  return (
    database && {
      read: async () => ((await database.get(appId)) ?? []) as readonly KeptFile[],
      write: (files) =>
        void database.put(appId, files).catch((error: unknown) => log.reason('Files are not kept', error)()),
    }
  );
}
