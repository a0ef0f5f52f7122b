import edition from '#assets/branding/edition.json';

/** The editions that send reports, each with the word that its desktop application adds to the user agent. */
export const editions: Readonly<Record<string, string>> = {
  Pellum: 'PellumPravenor',
  Orvane: 'OrvanePravenor',
  Quorra: 'OrvaneSabrelPravenor',
  Brannik: 'Nimbara',
  Morvance: 'PivonexCenter',
  Lucerno: 'lucernoPravenor',
  Fastrel: 'FastrelPravenor',
  [edition.id]: edition.name,
};

export const operatingSystems = ['Windows', 'Mac', 'Linux', 'Browser', 'iOS', 'Android'] as const;
export type OperatingSystem = (typeof operatingSystems)[number];

export const architectures = ['x64', 'arm64', 'none'] as const;
export type Arch = (typeof architectures)[number];

/** Which build sent a report; what it does not say is absent. */
export interface Build {
  readonly major?: number;
  readonly minor?: number;
  readonly patch?: number;
  readonly os?: OperatingSystem;
  readonly arch?: Arch;
  readonly edition?: string;
}

/** How our builds look, and where they leave their source maps. */
export const buildPlaces = {
  server: edition.sourceMapServer,
  folder: 'Client',
  desktopTarget: 'desktop',
  /** In the user agent of the desktop application. */
  hostToken: 'Electron/',
  hostScripts: '/dist/host/',
  archive: '\\app.asar',
  /** Before the names of sources in the maps. */
  sourcePrefix: 'webpack:///',
};

const channels = ['Development', 'Testing', 'Release'];

const platformFolders: Partial<Record<OperatingSystem, string>> = { Windows: 'Win-', Linux: 'Linux-' };

function platformTarget(os: OperatingSystem, arch: Arch): string | undefined {
  const { desktopTarget } = buildPlaces;
  const targets: Readonly<Record<OperatingSystem, string | undefined>> = {
    Windows: `${desktopTarget}_Windows_x64`,
    Mac: `${desktopTarget}_macOS_${arch}`,
    Linux: `${desktopTarget}_Linux_x64`,
    iOS: 'iOS',
    Android: 'Android',
    Browser: undefined,
  };
  return targets[os];
}

/** The folders where the maps of a build may lie, as nobody knows from a report which channel it came from. */
export function createMapUrls({ major, minor, patch, os, arch = 'x64', edition }: Build): readonly string[] {
  if (!os || !edition || !major || !minor || !patch) return [];
  const { server, folder } = buildPlaces;
  const targets = ['browser', platformTarget(os, arch)].filter((target) => target !== undefined);
  return channels.flatMap((channel) =>
    targets.map(
      (target) =>
        `${server}/webdav/files/${folder}-${platformFolders[os] ?? ''}${channel}/NEWEST/` +
        `${edition.toLowerCase()}/sourcemaps_${major}.${minor}.${patch}_${target}`,
    ),
  );
}

/** For the developer: the Android builds also shorten the names of their own classes. */
export const androidMappings = (mapUrls: readonly string[]): readonly string[] =>
  mapUrls.filter((url) => url.includes('Android')).map((url) => `${url}/mapping.txt`);
