import edition from '../assets/branding/edition.json';

/** Set by the bundler of the windows; false in what people get. */
declare const ngDevMode: unknown;

/** The commit that was built, and when it was made; set by `npm run build`. */
declare const buildRevision: string;

/** What a build knows about itself. */
export const environment = {
  production: typeof ngDevMode !== 'undefined' && !ngDevMode,
  version: '2.4.65',
  codename: 'Heron',
  ownGitRev: typeof buildRevision === 'undefined' ? undefined : buildRevision,
  appName: edition.name,
  edition: edition.id,
};
