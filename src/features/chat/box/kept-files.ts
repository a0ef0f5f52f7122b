import { getLogger } from '#foundation/contract/logging';
import type { IndexedDbFactory } from '#foundation/storage/indexed-db';
import type { UploadSource } from '#ui/frame/contract/upload';
import type { KeptFile, KeptFiles } from './box-uploads';

const log = getLogger('MessageBox');

/** The browser's database takes files as they are. */
export function keepFiles(databases: IndexedDbFactory | null, appId: string): KeptFiles | undefined {
  const database = databases?.database('uploads');
  return (
    database && {
      read: async () => {
        const files = ((await database.get(appId)) ?? []) as readonly (KeptFile | UploadSource)[];
        // Earlier versions kept the files alone.
        return files.map((file) => ('source' in file ? file : { source: file, aside: false }));
      },
      write: (files) =>
        void database.put(appId, files).catch((error: unknown) => log.reason('Files are not kept', error)()),
    }
  );
}
