/** The layer rule: who may import what. Prints each import that breaks it. */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';

/** The folders of a layer, and what it may import beside its own files. */
const layers: readonly { readonly files: string; readonly may: readonly string[] }[] = [
  { files: 'src/foundation/', may: [] },
  { files: 'src/api/', may: ['src/foundation/'] },
  { files: 'src/host/', may: ['src/foundation/', 'src/api/'] },
  { files: 'src/ui/shell/', may: ['src/foundation/', 'src/api/', 'src/host/contract/', 'src/ui/'] },
  // Some drivers run in the host and, without one, in the browser.
  {
    files: 'src/ui/headsets/',
    may: ['src/foundation/', 'src/api/', 'src/host/contract/', 'src/host/headsets/shared/'],
  },
  // The address books of a phone are looked after by the page in it.
  {
    files: 'src/ui/phone-shell/contacts/',
    may: ['src/foundation/', 'src/api/', 'src/host/contract/', 'src/host/contacts/service/'],
  },
  { files: 'src/ui/', may: ['src/foundation/', 'src/api/', 'src/host/contract/'] },
  {
    files: 'practice-server/',
    may: ['src/foundation/', 'src/api/messages/', 'src/api/codec/', 'src/api/contract/'],
  },
  { files: 'electron-standin/', may: [] },
];

/** Open to every feature of the user interface. */
const sharedInUi = /^src\/ui\/(widgets|forms)\/|^src\/ui\/[^/]+\/(contract|shared)\//;
/** Texts and what tells the editions apart are read by the windows and by the host. */
const assets = 'src/assets/';
/** Puts the features together: the login in the first page, the others behind it. */
const startOfUi = /^src\/ui\/(shell\/(start|overlay|root|windows)\/)?[^/]+$/;
const feature = (file: string) => file.match(/^src\/ui\/([^/]+)\//)?.[1];

function allowed(from: string, to: string): boolean {
  // Our side of the connection is tested against a real server.
  if (/(\.spec|\.bench|\/testing)\.ts$/.test(from) && to.startsWith('practice-server/')) return true;
  const layer = layers.find(({ files }) => from.startsWith(files));
  if (!layer || to.startsWith(assets)) return true;
  if (from.startsWith('src/ui/') && to.startsWith('src/ui/')) {
    return feature(from) === feature(to) || startOfUi.test(from) || sharedInUi.test(to);
  }
  return to.startsWith(layer.files) || layer.may.some((folder) => to.startsWith(folder));
}

const broken = globSync('{src,practice-server,electron-standin}/**/*.ts').flatMap((file) =>
  [...readFileSync(file, 'utf8').matchAll(/^(?:import|export)\s[^;]*?from '(\.[^']+)'|^import '(\.[^']+)'/gm)]
    .map((match) => relative('.', join(dirname(file), match[1] ?? match[2] ?? '')))
    .filter((target) => !allowed(file, target))
    .map((target) => `${file} must not import ${target}`),
);
for (const line of broken) console.error(line);
process.exitCode = broken.length ? 1 : 0;
