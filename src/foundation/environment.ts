import edition from '#assets/branding/edition.json';

/** Set by the bundler of the windows; false in what people get. */
declare const ngDevMode: unknown;

/** The commit that was built, and when it was made; set by `npm run build`. */
declare const buildRevision: string;

/** Set in builds that also carry what is only tried out. */
declare const experimentalBuild: unknown;

/** What a build knows about itself. */
export const environment = {
  production: typeof ngDevMode !== 'undefined' && !ngDevMode,
  experimentalFeatures: typeof experimentalBuild !== 'undefined',
  /** Also the version of the server's API that it speaks. */
  version: '2.4.65',
  /** An older server doesn't understand enough of it. */
  minServerApiVersion: '2.2',
  codename: 'Heron',
  ownGitRev: typeof buildRevision === 'undefined' ? undefined : buildRevision,
  appName: edition.name,
  edition: edition.id,
};
