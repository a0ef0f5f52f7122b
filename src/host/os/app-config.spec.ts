import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import {
  loadAppConfigJsonFromFile,
  loadAppConfigJsonFromRegistry,
  mergeExternalAppConfig,
} from './app-config';
import type { Registry } from './registry';

const folder = mkdtempSync(join(tmpdir(), 'config-'));
afterAll(() => rmSync(folder, { recursive: true }));

/** Values by "ROOT\path\name"; what ends with a backslash is a key. */
const registryOf = (entries: Readonly<Record<string, string>>): Registry => ({
  hasKey: (root, path) => Object.keys(entries).some((name) => name.startsWith(`${root}\\${path}\\`)),
  get: (root, path, name) => entries[`${root}\\${path}\\${name}`],
  set: () => {},
});

it('reads a file, and says what is wrong with it', async () => {
  const path = join(folder, 'appConfig.json');
  const failed = vi.fn();
  expect(await loadAppConfigJsonFromFile(path, failed)).toBeUndefined();
  expect(failed).not.toHaveBeenCalled();
  writeFileSync(path, '\uFEFF{"stayInBackground": true}');
  expect(await loadAppConfigJsonFromFile(path, failed)).toEqual({ stayInBackground: true });
  writeFileSync(path, '{"stayInBackground": true,}');
  expect(await loadAppConfigJsonFromFile(path, failed)).toBeUndefined();
  expect(failed).toHaveBeenCalledExactlyOnceWith('appConfigParseError');
});

it('reads the registry in the words that administrators use there', () => {
  const key = 'HKCU\\Software\\Linnet\\appConfig\\';
  const registry = registryOf({
    [`${key}stayInBackground`]: ' JA ',
    [`${key}autoAnswerAllowed`]: 'nein',
    [`${key}autoUpdateAsInfo`]: 'perhaps',
    [`${key}osIdleTimeoutMsecs`]: '0x10 ',
    [`${key}defaultUrl`]: '  ',
    [`${key}executeFileOnOwnCallsEnded\\executable`]: 'crm.exe',
    [`${key}executeFileOnOwnCallsEnded\\args`]: 'a, %sourceNumber%',
  });
  expect(loadAppConfigJsonFromRegistry(registry, 'Linnet', vi.fn())).toEqual({
    stayInBackground: true,
    autoAnswerAllowed: false,
    osIdleTimeoutMsecs: 16,
    executeFileOnOwnCallsEnded: { executable: 'crm.exe', args: ['a', '%sourceNumber%'] },
  });
});

it('takes the whole machine only where the user has nothing', () => {
  const machine = { 'HKLM\\Software\\Linnet\\appConfig': '{"defaultUrl":"machine"}' };
  const read = (entries: Readonly<Record<string, string>>) =>
    loadAppConfigJsonFromRegistry(registryOf(entries), 'Linnet', failed);
  const failed = vi.fn();
  expect(read(machine)).toEqual({ defaultUrl: 'machine' });
  expect(failed).not.toHaveBeenCalled();
  expect(read({ ...machine, 'HKCU\\Software\\Linnet\\appConfig': '{' })).toEqual({ defaultUrl: 'machine' });
  expect(failed).toHaveBeenCalledExactlyOnceWith('appConfigParseError');
  const own = { ...machine, 'HKCU\\Software\\Linnet\\appConfig\\': '' };
  expect(read(own)).toEqual({});
  expect(
    mergeExternalAppConfig({ defaultUrl: 'own' }, undefined, {
      defaultUrl: 'machine',
      stayInBackground: true,
    }),
  ).toEqual({
    defaultUrl: 'own',
    stayInBackground: true,
  });
});
