import { readFileSync } from 'node:fs';

export const edition = JSON.parse(readFileSync('src/assets/branding/edition.json', 'utf8')) as {
  readonly id: string;
  readonly name: string;
  readonly makerHost: string;
  readonly contactEmail: string;
};

/** As the application itself says it. */
export function productVersion(): string {
  const file = 'src/foundation/environment.ts';
  const version = /^ {2}version: '(.+)'/m.exec(readFileSync(file, 'utf8'))?.[1];
  if (!version) throw new Error(`There is no version in ${file}`);
  return version;
}
