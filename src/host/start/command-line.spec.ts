import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { getClientUuid } from './client-uuid';
import { getCommandLineFlagValue, loadArgs, parseArg } from './command-line';
import { isFirstRun } from './first-run';
import { findStartCall, parseNumberFromTelLink } from './start-call';

describe('a flag on the command line', () => {
  it.each([
    ['--fooBar', 'foo-bar', false],
    ['—fooBar', 'foo-bar', false],
    ['-foo-bar', 'foo-bar', false],
    ['--noFooBar', 'foo-bar', true],
    ['--no-fooBar', 'foo-bar', true],
    ['--fooBar=No', 'foo-bar', true],
    ['--fooBar=0', 'foo-bar', true],
    ['--no-fooBar=false', 'foo-bar', false],
    ['--fooBar=1', 'foo-bar', false],
    ['--nobody', 'nobody', false],
    ['--no', 'no', false],
  ])('%s', (text, arg, negative) => {
    expect(parseArg(text)).toEqual({ arg, negative });
  });

  it.each([
    [['--a', '--no-a'], false],
    [['--no-a', '--a'], true],
    [['--a=0'], false],
    [['--b'], undefined],
  ])('%j: the later one wins', (args, expected) => {
    expect(getCommandLineFlagValue(args, '--a', undefined)).toBe(expected);
  });

  it('is found under any spelling of its name', () => {
    expect(getCommandLineFlagValue(['—local-app-data'], '--localAppData', false)).toBe(true);
  });
});

describe('files of an installation', () => {
  let folder: string;
  let file: string;

  beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'host-'));
    file = join(folder, 'data', 'file');
    for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  });

  afterEach(() => {
    rmSync(folder, { recursive: true });
    vi.restoreAllMocks();
  });

  it('repeats the flags of the last start that had some', () => {
    const switches = [{ name: 'proxy-server', value: 'proxy:80' }];
    loadArgs(['--no-sandbox', '--dev', 'target:1'], file, switches);

    expect(loadArgs(['--no-sandbox'], file, [])).toEqual({
      argsLoaded: true,
      args: ['--no-sandbox', '--dev', 'target:1'],
      loadedSwitches: switches,
    });
    loadArgs(['--updated'], file, []);
    expect(loadArgs([], file, []).args).toContain('--dev');
  });

  it.each(['', '{', '{"args":[]}', '{"args":[1]}', 'null'])(
    'starts with its own arguments beside the file %j',
    (text) => {
      loadArgs(['--a'], file, []);
      writeFileSync(file, text);
      expect(loadArgs(['target:1'], file, [])).toEqual({ argsLoaded: false, args: ['target:1'] });
    },
  );

  it('keeps the id of the installation, unless it is no id', () => {
    const uuid = getClientUuid(file);
    expect(uuid).toMatch(/^[\da-f-]{36}$/);
    expect(getClientUuid(file)).toBe(uuid);

    writeFileSync(file, 'x'.repeat(999));
    expect(getClientUuid(file)).toBe('x'.repeat(999));
    writeFileSync(file, 'x'.repeat(1000));
    expect(getClientUuid(file)).toBe(readFileSync(file, 'utf8'));
    expect(getClientUuid(file)).toHaveLength(36);
  });
});

it('knows its first start', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'host-'));
  expect([await isFirstRun(folder), await isFirstRun(folder)]).toEqual([true, false]);
  rmSync(folder, { recursive: true });
  expect(await isFirstRun(folder)).toBe(true);
});

describe('a call among the start arguments', () => {
  it.each([
    [['target:tel:+1 23', 'source:12'], { target: '+123', source: '12' }],
    [['target:tel: 0 30 / 12'], { target: '030/12', source: undefined }],
    [['target:5', 'source:  '], { target: '5', source: undefined }],
    [['target: tel: '], undefined],
    [['source:5'], undefined],
  ])('%j', (args, call) => {
    expect(findStartCall(args)).toEqual(call);
  });
});

it.each([
  ['tel:+49 30 (0)123', '+49 30 123'],
  ['TEL://%2B4930123/', '+4930123'],
  ['callto:12/34', '12/34'],
  ['sip:Anna@example.com;transport=tls', 'anna@example.com'],
  ['tel:+49-30-1234567;ext=89', '+49-30-1234567'],
  ['tel:%E0%A4%A', undefined],
  ['tel:', undefined],
  ['https://example.com/tel:5', undefined],
])('finds the number in the link %s', (link, number) => {
  expect(parseNumberFromTelLink(link)).toBe(number);
});
