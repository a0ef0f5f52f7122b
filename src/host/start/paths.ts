import { existsSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';

/** The folder with the user interface: beside the program, or inside its archive. */
export function detectPackedDistPath(appPath: string): string {
  const folder = dirname(appPath);
  const places = [
    `${basename(appPath)}/dist/ui/assets`,
    'dist/assets',
    '../dist/assets',
    'assets',
    'ui/assets',
    'resources/app.asar/dist/assets',
    'app.asar/dist/assets',
  ];
  const assets = places.map((place) => join(folder, place)).find((path) => existsSync(path));
  return assets ? dirname(assets) : '';
}
