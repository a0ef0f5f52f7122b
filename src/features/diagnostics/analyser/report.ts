import { type Build, buildPlaces, editions } from './builds';

/** A place in a script that a report names. */
export interface StackPointer {
  /** Without any path. */
  readonly filename: string;
  readonly lineNumber: number;
  readonly columnNumber: number;
  /** The text of the report that the place in the sources replaces. */
  readonly replaceSource: string;
  /** Where it stood, with the paths before it. */
  readonly entireLine: string;
}

export interface ParsedReport {
  readonly build: Build;
  readonly stackInfo: readonly StackPointer[];
}

const editionKeys = Object.keys(editions);
const versionLine = new RegExp(
  String.raw`Client version: .*?(\d+)\.(\d+)\.(\d+) (${editionKeys.join('|')}|).*UA.+`,
);
const frameMarker = '    at ';
const position = /[^\s/\\:"'()]+\.js:(?: \d+,\d+|\d+:\d+)/;
const sourceUrl = /"sourceURL": "[^"]*\.js"/;

export function parseReportError(report: string): ParsedReport | undefined {
  if (!report) return undefined;
  return { build: readBuild(report), stackInfo: readPointers(report) };
}

function readBuild(report: string): Build {
  const match = versionLine.exec(report);
  if (!match) return {};
  const [line, major, minor, patch, edition] = match;
  return {
    major: Number(major),
    minor: Number(minor),
    patch: Number(patch),
    ...detectOs(line),
    edition: detectBranding(line, edition),
  };
}

function detectOs(line: string): Required<Pick<Build, 'os' | 'arch'>> {
  if (line.includes('App iOS')) return { os: 'iOS', arch: 'arm64' };
  if (line.includes('App Android')) return { os: 'Android', arch: 'arm64' };
  if (!line.includes(buildPlaces.hostToken)) return { os: 'Browser', arch: 'none' };
  if (line.includes('Windows')) return { os: 'Windows', arch: 'x64' };
  if (line.includes('Macintosh')) return { os: 'Mac', arch: line.includes('arm64') ? 'arm64' : 'x64' };
  return { os: 'Linux', arch: 'x64' };
}

function detectBranding(line: string, named = ''): string | undefined {
  const wanted = named.trim().toLowerCase();
  return (
    editionKeys.find((key) => key.toLowerCase() === wanted) ??
    editionKeys.find((key) => line.includes(editions[key]!))
  );
}

function readPointers(report: string): readonly StackPointer[] {
  const lines = report.split('\n');
  const end = lines.findIndex((line) => line.startsWith('Full log in'));
  return lines
    .slice(0, end < 0 ? undefined : end)
    .flatMap((line, index) =>
      segmentsOf(line).map((segment) => {
        if (position.test(segment)) return parseStackPointer(segment);
        return sourceUrl.test(segment) ? readErrorObject(lines, index, segment) : undefined;
      }),
    )
    .filter((pointer) => pointer !== undefined);
}

/** The log puts several frames into one line. */
function segmentsOf(line: string): readonly string[] {
  const segments: string[] = [];
  let rest = line;
  for (let at = rest.indexOf(frameMarker, 10); at > 10; at = rest.indexOf(frameMarker, 10)) {
    segments.push(rest.slice(0, at));
    rest = rest.slice(at);
  }
  return rest ? [...segments, rest] : segments;
}

const extractFileName = (text: string): string | undefined => /[^\s/\\:"'()?#]+\.js/.exec(text)?.[0];

function parseStackPointer(segment: string): StackPointer | undefined {
  const separator = segment.includes(buildPlaces.archive) ? '\\' : '/';
  const at = segment.lastIndexOf(separator);
  const part = (at < segment.length - 1 ? segment.slice(at + 1) : segment).replaceAll(')', '');
  const filename = extractFileName(part);
  if (!filename) return undefined;
  const place = /:(\d+):(\d+)/.exec(part) ?? /: (\d+),(\d+)/.exec(part);
  if (!place) return undefined;
  const [text, line, column] = place;
  return {
    filename,
    lineNumber: Number(line),
    columnNumber: Number(column),
    replaceSource: filename + text,
    entireLine: segment,
  };
}

/** Some browsers describe an error as JSON, which the log spreads over several lines. */
function readErrorObject(lines: readonly string[], index: number, segment: string): StackPointer | undefined {
  let text = segment;
  for (let at = index + 1; !text.includes('}') && at < lines.length; at++) {
    const line = lines[at]!;
    text += `\n${line.includes('}') ? line.slice(0, line.indexOf('}') + 1) : line}`;
  }
  for (let at = index - 1; !text.includes('{') && at >= 0; at--) {
    const line = lines[at]!;
    text = `${line.slice(Math.max(0, line.lastIndexOf('{')))}\n${text}`;
  }
  try {
    const { line, column, sourceURL } = JSON.parse(text);
    const filename = extractFileName(sourceURL);
    if (line === undefined || column === undefined || !filename) return undefined;
    return {
      filename,
      lineNumber: line,
      columnNumber: column,
      replaceSource: JSON.stringify(sourceURL).slice(1, -1),
      entireLine: text,
    };
  } catch {
    return undefined;
  }
}
