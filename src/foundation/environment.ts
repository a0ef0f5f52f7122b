import edition from '../assets/branding/edition.json';

/** Set by the bundler of the windows; false in what people get. */
declare const ngDevMode: unknown;

/** What a build knows about itself. */
export const environment = {
  production: typeof ngDevMode !== 'undefined' && !ngDevMode,
  version: '2.4.65',
  codename: 'Heron',
  appName: edition.name,
  edition: edition.id,
};
