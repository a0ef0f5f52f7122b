import { chmodSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';

/** A heap snapshot holds all that a page knows, so only the user may read it, and old ones go. */
export class SnapshotFiles {
  constructor(
    private readonly folder: string,
    private readonly kept = 2,
  ) {}

  async add(windowType: string, write: (file: string) => Promise<void>, now = Date.now()): Promise<void> {
    mkdirSync(this.folder, { recursive: true });
    chmodSync(this.folder, 0o700);
    const file = join(this.folder, `${windowType}-${now}.heapsnapshot`);
    await write(file);
    chmodSync(file, 0o600);
    const older = readdirSync(this.folder).filter((name) => name.startsWith(`${windowType}-`));
    for (const name of older.sort().slice(0, -this.kept)) rmSync(join(this.folder, name));
  }
}
