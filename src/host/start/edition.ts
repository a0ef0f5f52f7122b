import { existsSync, readdirSync } from 'node:fs';
import { dirname, join, sep } from 'node:path';
import type { Branding } from '../../foundation/platform/edition';

export interface AppNames {
  /** Names the folders of the application. */
  readonly path: string;
  /** Names its keys in the Windows registry. */
  readonly registry: string;
  /** What people read. */
  readonly display: string;
}

const standard: AppNames = { path: 'Pra Venor', registry: 'Pravenor', display: 'Pra Venor' };

const names: Readonly<Record<Branding, AppNames>> = {
  Orvane: { ...standard, display: 'Orvane Pra Venor' },
  Pellum: { ...standard, display: 'Pellum Pra Venor' },
  Quorra: { ...standard, display: 'Orvane Sabrel Pra Venor' },
  Lucerno: { ...standard, display: 'lucerno Pravenor' },
  Fastrel: { ...standard, display: 'Fastrel Pra Venor' },
  Brannik: { path: 'Nimbara', registry: 'Nimbara', display: 'Nimbara' },
  Morvance: { path: 'Pivonex-Center', registry: 'Pivonex-Center', display: 'Pivonex Center' },
};

const editions = Object.keys(names) as Branding[];

/** `shownName` is how the user interface calls itself; the two must not differ on one screen. */
export function initAppNames(branding: Branding, guest: boolean, dev: boolean, shownName?: string): AppNames {
  const { path, registry, display } = names[branding] ?? standard;
  const suffix = guest ? ' Guest' : '';
  return {
    path: path + suffix,
    registry: registry + suffix,
    display: (shownName ?? display) + suffix + (dev ? ' (DEV)' : ''),
  };
}

/** The folder with the user interface: beside the program, or inside its archive. */
export function detectPackedDistPath(appPath: string): string {
  const folder = dirname(appPath);
  const places = [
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

/** Where the helpers for Outlook lie; Windows only. */
export function detectWindowsLibPath(appPath: string): string {
  const folder = dirname(appPath);
  const places = ['resources/app.asar.unpacked/lib', 'app.asar.unpacked/lib', 'lib', '../lib'];
  return (
    places.map((place) => join(folder, place)).find((path) => existsSync(join(path, 'Redemption64.dll'))) ??
    ''
  );
}

/** Each edition brings a folder of its own; the installer packs one of them. */
export function detectBranding(packedDistPath: string): Branding {
  const assets = join(packedDistPath, 'assets', 'base');
  const found = editions.find((edition) =>
    existsSync(join(assets, edition.toLowerCase(), 'images', 'dot.png')),
  );
  if (found) return found;
  const files = existsSync(assets) ? readdirSync(assets).join(', ') : '';
  console.error(`No edition among the files of ${assets}: ${files || 'there are none'}`);
  throw new Error(`Can't determine branding with appPath ${assets}`);
}

export function getAppIconPath(packedDistPath: string, branding: Branding, small: boolean): string {
  const folder = branding === 'Orvane' ? 'general' : branding.toLowerCase();
  const large = process.platform === 'win32' ? '.ico' : '_1024.png';
  const file = `appIcon_transparent${small ? '_64.png' : large}`;
  return [packedDistPath, 'assets', 'base', folder, 'images', file].join(sep);
}
