import { describe, expect, it, vi } from 'vitest';
import { androidMappings, type Build, createMapUrls } from './builds';
import { parseReportError } from './report';
import { applyReplacements, SourceMaps } from './source-maps';

const agent = 'UA Mozilla/5.0';
const host = 'Electron/45';

describe('the build that sent a report', () => {
  it.each<[string, Build]>([
    [
      `Client version: App Win x64 7.3.12 Orvane ${agent} (Windows NT 10.0) ${host}`,
      { major: 7, minor: 3, patch: 12, os: 'Windows', arch: 'x64', edition: 'Orvane' },
    ],
    [
      `Client version: App Mac arm64 7.3.12 ${agent} (Macintosh) ${host} OrvaneSabrelPravenor`,
      { major: 7, minor: 3, patch: 12, os: 'Mac', arch: 'arm64', edition: 'Quorra' },
    ],
    [
      `Client version: App Android 7.4.1 lucerno ${agent}`,
      { major: 7, minor: 4, patch: 1, os: 'Android', arch: 'arm64', edition: undefined },
    ],
    [
      `Client version: Web Chrome 2.4.65 linnet ${agent} (X11; Linux x86_64)`,
      { major: 2, minor: 4, patch: 65, os: 'Browser', arch: 'none', edition: 'linnet' },
    ],
    ['Client version: Web Chrome', {}],
  ])('%s', (line, build) => {
    expect(parseReportError(`Report\n${line}\n`)?.build).toEqual(build);
  });

  it('tells where its source maps lie', () => {
    const build: Build = { major: 7, minor: 3, patch: 12, os: 'Windows', arch: 'x64', edition: 'Orvane' };
    const folders = createMapUrls(build).map((url) => url.split('/').slice(5).join('/'));
    expect(folders).toEqual(
      ['Development', 'Testing', 'Release'].flatMap((channel) =>
        ['browser', 'desktop_Windows_x64'].map(
          (target) => `Client-Win-${channel}/NEWEST/orvane/sourcemaps_7.3.12_${target}`,
        ),
      ),
    );
    expect(createMapUrls({ ...build, os: 'Browser' })).toHaveLength(3);
    expect(androidMappings(createMapUrls({ ...build, os: 'Android' }))).toHaveLength(3);
    expect(createMapUrls({ ...build, minor: 0 })).toEqual([]);
  });
});

describe('a report', () => {
  const build: Build = { major: 1, minor: 1, patch: 1, os: 'Browser', edition: 'linnet' };
  // The third line of the script: its first column is line 1 of the source, its fifth one is column 5 of that line.
  const map = { version: 3, sources: ['webpack:///src/calls.ts'], names: [], mappings: ';;AAAA,IAAI' };
  const read = vi.fn(async (url: string) => (url.endsWith('/main.js.map') ? JSON.stringify(map) : ''));

  const convert = async (report: string, maps = new SourceMaps(read)) =>
    applyReplacements(
      report,
      await maps.getReplacements(createMapUrls(build), parseReportError(report)?.stackInfo ?? [], build),
    );

  it.each([
    [
      'frames in one line, one of them without a map',
      'Error: Gone    at call (https://here.example/main.js:3:5)    at https://here.example/old.js:1:1',
      'Error: Gone    at call (src/calls.ts:1:5)    at old.js:1:1',
    ],
    [
      'the shorter form, in an installed program',
      'failed in file:///opt/app/dist/ui/main.js: 3,1',
      'failed in ui/src/calls.ts:1:1',
    ],
    [
      'pages of the desktop application',
      'at foo (app://pages/main.js:3:5)\n at bar (app://pages/old.js:1:1)',
      'at foo (src/calls.ts:1:5)\n at bar (old.js:1:1)',
    ],
    [
      'an error as JSON over several lines',
      'failed {\n"line": 3,\n"sourceURL": "https://here.example/main.js",\n"column": 5}',
      'failed {\n"line": 3,\n"sourceURL": "src/calls.ts:1:5",\n"column": 5}',
    ],
    [
      'what follows the stack, by the same places only',
      'at x (https://here.example/main.js:3:1)\nFull log in\n main.js:3:1 main.js:3:5 main.js:3:12',
      'at x (src/calls.ts:1:1)\nFull log in\n src/calls.ts:1:1 main.js:3:5 main.js:3:12',
    ],
  ])('%s', async (_, report, converted) => {
    expect(await convert(report)).toBe(converted);
  });

  it('asks for each map once, also while another report waits for it', async () => {
    read.mockClear();
    const maps = new SourceMaps(read);
    const report = 'at x (https://here.example/main.js:3:5)';
    const both = await Promise.all([convert(report, maps), convert(report, maps)]);
    expect(both).toEqual(['at x (src/calls.ts:1:5)', 'at x (src/calls.ts:1:5)']);
    expect(read).toHaveBeenCalledTimes(1);
  });
});
