import { randomUUID } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** By this the server knows the installation again. Without a place to keep it there is none. */
export function getClientUuid(file: string): string {
  const known = read(file);
  if (known.length > 0 && known.length < 1000) return known;

  const uuid = randomUUID();
  try {
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, uuid);
  } catch (error) {
    console.warn('cannot write uuid', error);
    return '';
  }
  return uuid;
}

function read(file: string): string {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return '';
  }
}
