import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

export interface ParsedArg {
  /** In lower case, words joined by hyphens. */
  readonly arg: string;
  readonly negative: boolean;
}

export interface StoredSwitch {
  readonly name: string;
  readonly value: string;
}

export interface LoadedArgs {
  /** Whether they are those of an earlier start. */
  readonly argsLoaded: boolean;
  readonly args: readonly string[];
  readonly loadedSwitches?: readonly StoredSwitch[];
}

/** Text programs like to turn two hyphens into a dash. */
const leadingDashes = /^[-\u2010-\u2015\u2212\uFE58\uFE63\uFF0D]+/;

/** Set by others than the user, so they say nothing about which flags the user wants. */
const notTheUsers = ['--no-sandbox', '--updated'];

export function parseArg(text: string): ParsedArg {
  const [given = '', ...values] = text.replace(leadingDashes, '').split('=');
  const off = values.length > 0 && /^(false|0|no)$/i.test(values.join('='));
  const prefix = /^no(?:-|(?=[^a-z]))/.exec(given)?.[0] ?? '';
  const name = given.slice(prefix.length);
  return {
    negative: prefix ? !off : off,
    arg: name.replace(/([a-z\d])([A-Z])/g, '$1-$2').toLowerCase(),
  };
}

/** The later of a flag and its negation wins. */
export function getCommandLineFlagValue<Default extends boolean | undefined>(
  args: readonly string[],
  names: string | readonly string[],
  defaultValue: Default,
): boolean | Default {
  const wanted = [names].flat().map((name) => parseArg(name).arg);
  const last = args.map(parseArg).findLast(({ arg }) => wanted.includes(arg));
  return last ? !last.negative : defaultValue;
}

/** A start with flags replaces those of the last one, and a start without any repeats them. */
export function loadArgs(
  args: readonly string[],
  file: string,
  switches: readonly StoredSwitch[],
): LoadedArgs {
  const own = { argsLoaded: false, args };
  if (args.some((arg) => arg.startsWith('--') && !notTheUsers.includes(arg))) {
    store(file, { args, switches });
    return own;
  }
  try {
    const stored = JSON.parse(readFileSync(file, 'utf8'));
    if (!isTexts(stored.args) || !stored.args.length) return own;
    const loadedSwitches = Array.isArray(stored.switches) ? stored.switches.filter(isSwitch) : [];
    console.log('[CommandLine] Using stored arguments', stored.args);
    return { argsLoaded: true, args: stored.args, loadedSwitches };
  } catch (error) {
    if (!isMissing(error)) console.warn(`[CommandLine] Cannot load stored args from ${file}`, error);
    return own;
  }
}

function store(file: string, content: object): void {
  try {
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, JSON.stringify(content));
  } catch (error) {
    console.warn(`[CommandLine] Cannot store args to ${file}`, error);
  }
}

const isTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((text) => typeof text === 'string');

const isSwitch = (value: Partial<StoredSwitch> | null): value is StoredSwitch =>
  typeof value?.name === 'string' && typeof value.value === 'string';

const isMissing = (error: unknown) => (error as NodeJS.ErrnoException).code === 'ENOENT';
