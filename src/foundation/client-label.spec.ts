import { expect, it } from 'vitest';
import { type ClientFacts, embeddedTypeOf, platformLabel } from './client-label';

const chrome = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0 Safari/537.36';
const windows = `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${chrome}`;
const mac =
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Version/18.0 Safari/605.1.15';

it.each<[string, Partial<ClientFacts> & { maxTouchPoints?: number }, string]>([
  [windows, { hostArch: 'x64' }, 'App Win x64'],
  [mac, { hostArch: 'arm64' }, 'App Mac arm64'],
  ['Something', { hostArch: 'x64' }, 'App unknown x64'],
  [chrome, { phoneShell: 'Android' }, 'App Android'],
  [windows, { embeddedType: 'Teams' }, 'Teams Chrome'],
  [`${windows} Edg/140.0`, { embeddedType: 'Generic' }, 'Embedded Edge'],
  [mac, {}, 'Web Safari'],
  [mac, { maxTouchPoints: 5, fromHomeScreen: true }, 'Web Home iOS touch Safari'],
  [`Mozilla/5.0 (Linux; Android 16) ${chrome}`, {}, 'Web Android Chrome'],
  ['Mozilla/5.0 (X11; Linux x86_64; rv:140.0) Gecko/20100101 Firefox/140.0', {}, 'Web Firefox'],
  ['Something', {}, 'Web '],
])('%s with %j is "%s"', (userAgent, { maxTouchPoints, ...facts }, expected) => {
  expect(platformLabel({ navigator: { userAgent, maxTouchPoints }, ...facts })).toBe(expected);
});

it.each([
  ['http://localhost/?Embedded=TEAMS', 'Teams'],
  ['http://localhost/teams.html', 'Teams'],
  ['http://localhost/?a=1&embedded=xyz', 'Generic'],
  ['http://localhost/embedded.html', 'Generic'],
  ['http://localhost/#embedded=teams', 'None'],
  [undefined, 'None'],
])('%s is embedded as %s', (address, expected) => {
  expect(embeddedTypeOf(address)).toBe(expected);
});
