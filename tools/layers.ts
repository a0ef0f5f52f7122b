/** Who may import whom, from the bottom up. Prints each import that breaks it; tests may know everything. */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';

const base = ['assets/', 'foundation/', 'api/'];
/** Of the desktop host, this also runs in pages: in browsers and phones there is no host. */
const outsideHost = [...base, 'host/contract/', 'host/headsets/shared/', 'host/contacts/service/'];

/** The first that fits counts. */
const layers: readonly (readonly [files: string, may: readonly string[]])[] = [
  ['foundation/', ['assets/']],
  ['api/', base],
  ['host/', base],
  ['ui/', outsideHost],
  ['features/*/contract/', [...outsideHost, 'ui/', 'features/*/contract/']],
  ['features/', [...outsideHost, 'ui/', 'features/*/contract/', 'features/*/shared/']],
  ['shell/', ['']],
  ['practice-server/', ['foundation/', 'api/messages/', 'api/codec/', 'api/channel/', 'api/contract/']],
  ['electron-standin/', []],
];

const fits = (file: string, pattern: string) =>
  new RegExp(`^${pattern.replace('*', '[^/]+')}`).test(file.replace(/^src\//, ''));
const homeOf = (file: string) => /^src\/features\/[^/]+\/|^(src\/)?[^/]+\//.exec(file)?.[0];

function allowed(from: string, to: string): boolean {
  const may = layers.find(([files]) => fits(from, files))?.[1];
  return !may || homeOf(from) === homeOf(to) || may.some((pattern) => fits(to, pattern));
}

const isTest = (file: string) => /\.(spec|bench)\.ts$|testing\.ts$/.test(file);
const files = globSync('{src,practice-server,electron-standin}/**/*.ts').filter((file) => !isTest(file));
const imports = files.flatMap((from) =>
  [...readFileSync(from, 'utf8').matchAll(/(?:\bfrom |^import |\bimport\()'([.#][^']+)'/gm)].map(
    ([, path = '']) => ({
      from,
      to: path[0] === '#' ? `src/${path.slice(1)}` : relative('.', join(dirname(from), path)),
    }),
  ),
);

const usedElsewhere = new Set(
  imports
    .filter(({ from, to }) => homeOf(from) !== homeOf(to) || from.includes('/shared/'))
    .map(({ to }) => to),
);
const broken = [
  ...imports
    .filter(({ from, to }) => !allowed(from, to))
    .map(({ from, to }) => `${from} must not import ${to}`),
  ...files
    .filter((file) => /^src\/features\/[^/]+\/shared\//.test(file) && !usedElsewhere.has(file.slice(0, -3)))
    .map((file) => `${file} is shared with nobody: move it to whoever uses it`),
];
for (const line of broken) console.error(line);
process.exitCode = broken.length ? 1 : 0;
