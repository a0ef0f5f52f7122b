import { originalPositionFor, TraceMap } from '@jridgewell/trace-mapping';
import { type Build, buildPlaces } from './builds';
import type { StackPointer } from './report';

/** The folder where a build that was not published has its maps. */
export const besideScripts = () => new URL('.', document.baseURI).href.replace(/\/$/, '');

export type ReadText = (url: string) => Promise<string>;

async function readMapFileFromUrl(url: string): Promise<string> {
  if (!url) throw new Error('No url given');
  const response = await fetch(url, { credentials: 'include' });
  if (response.status !== 200) throw new Error(`HTTP status ${response.status}`);
  return response.text();
}

/** The maps of all builds that were asked for, each fetched once, and what came of it. */
export class SourceMaps {
  availableMapFiles: ReadonlySet<string> = new Set();
  missingMapFiles: ReadonlySet<string> = new Set();
  private readonly maps = new Map<string, Promise<TraceMap | undefined>>();

  constructor(private readonly read: ReadText = readMapFileFromUrl) {}

  /** What to replace in a report, in this order: places in scripts, and the paths before them. */
  async getReplacements(
    mapUrls: readonly string[],
    pointers: readonly StackPointer[],
    build: Build,
  ): Promise<ReadonlyMap<string, string>> {
    const replacements = new Map<string, string>();
    for (const pointer of pointers) {
      const map = await this.getMap(`${pointer.filename}.map`, mapUrls, build);
      // Scripts count their columns from one, maps from nought.
      const column = Math.max(0, pointer.columnNumber - 1);
      const found =
        map && pointer.lineNumber > 0
          ? originalPositionFor(map, { line: pointer.lineNumber, column })
          : undefined;
      if (found?.source) {
        const source = found.source.replace(buildPlaces.sourcePrefix, '');
        replacements.set(pointer.replaceSource, `${source}:${found.line}:${found.column + 1}`);
      }
      for (const prefix of prefixesOf(pointer)) {
        if (!replacements.has(prefix)) replacements.set(prefix, '');
      }
    }
    return replacements;
  }

  private getMap(name: string, mapUrls: readonly string[], build: Build): Promise<TraceMap | undefined> {
    const key = JSON.stringify([build, name, mapUrls]);
    const known = this.maps.get(key) ?? this.loadMap(name, mapUrls);
    this.maps.set(key, known);
    return known;
  }

  private async loadMap(name: string, mapUrls: readonly string[]): Promise<TraceMap | undefined> {
    const text = await this.loadMapFile(name, mapUrls);
    if (text) this.availableMapFiles = new Set(this.availableMapFiles).add(name);
    // Another build may have one of that name.
    this.missingMapFiles = new Set(
      [...this.missingMapFiles, name].filter((other) => !this.availableMapFiles.has(other)),
    );
    return text ? new TraceMap(text) : undefined;
  }

  /** From the first folder that has it; empty when none does. */
  private async loadMapFile(name: string, mapUrls: readonly string[]): Promise<string> {
    for (const url of mapUrls) {
      const text = await this.read(`${url}/${name}`).catch(() => '');
      if (text) return text;
    }
    return '';
  }
}

export const applyReplacements = (report: string, replacements: ReadonlyMap<string, string>): string =>
  [...replacements].reduce(
    (text, [search, found]) =>
      text.replaceAll(search, (same, at) => (isWhole(text, same, at) ? found : same)),
    report,
  );

/** The place 1:234 also begins 1:2345, which is another one. */
const isWhole = (text: string, part: string, at: number) =>
  !/^\d\d/.test(text.slice(at + part.length - 1, at + part.length + 1));

/** What stands before a script's name and says nothing: the server, or where the program is installed. */
function prefixesOf({ entireLine: line, filename }: StackPointer): readonly string[] {
  const { archive, hostScripts } = buildPlaces;
  const [scheme = 'http:'] = /\b(https?|app):(?=\/\/)/.exec(line) ?? [];
  return [
    between(line, scheme, filename).slice(0, -filename.length),
    between(line, 'file://', '/dist/'),
    between(line, '(/', hostScripts).slice(1),
    between(line, 'C:\\', `${archive}\\`),
  ].filter((prefix) => prefix);
}

/** From the one text through the other; empty unless both are there, the first one not at the very start. */
function between(line: string, from: string, to: string): string {
  const start = line.indexOf(from);
  const end = line.indexOf(to, start + from.length);
  return start > 0 && end > 0 ? line.slice(start, end + to.length) : '';
}
