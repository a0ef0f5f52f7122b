import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { getLogger } from '#foundation/contract/logging';
import { type Bounds, bringWithinReach, type Displays, fixBounds, type Size } from './placement';

export interface WindowState {
  /** Those of the normal window, also while it is maximized or in full screen. */
  readonly bounds: Bounds;
  readonly maximized: boolean;
  readonly fullscreen: boolean;
}

const log = getLogger('WindowState');

/** What was stored, as far as it can be used: screens may have gone since, and a file may be damaged. */
export function restoreState(
  text: string | undefined,
  fallback: Bounds,
  minimum: Partial<Size>,
  displays: Displays,
): WindowState {
  const stored = parse(text);
  if (!stored) return { bounds: fallback, maximized: false, fullscreen: false };
  const read = (field: keyof Bounds) => Math.round(fixBounds(stored, field, fallback[field]));
  const bounds = {
    x: read('x'),
    y: read('y'),
    width: Math.max(read('width'), minimum.width ?? 1),
    height: Math.max(read('height'), minimum.height ?? 1),
  };
  return {
    bounds: bringWithinReach(bounds, displays),
    maximized: stored.maximized === true,
    fullscreen: stored.fullscreen === true,
  };
}

function parse(text: string | undefined): Readonly<Record<string, unknown>> | undefined {
  if (!text) return undefined;
  try {
    const value = JSON.parse(text);
    if (typeof value === 'object' && value) return value;
  } catch {
    // told below
  }
  log.w('The place of a window is not readable, so it opens in the usual one')();
  return undefined;
}

/** Keeps a window's place between runs. */
export class StateFile {
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly path: string,
    private readonly current: () => WindowState,
  ) {}

  static read(path: string): string | undefined {
    try {
      return readFileSync(path, 'utf8');
    } catch {
      return undefined; // the first time
    }
  }

  /** A window that is dragged changes many times a second. */
  changed(): void {
    this.timer ??= setTimeout(() => this.write(), 500);
  }

  /** The window has closed and has no place any more. */
  end(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  write(): void {
    this.end();
    const { bounds, maximized, fullscreen } = this.current();
    try {
      // In one step, so that a crash leaves the old file or the new one.
      writeFileSync(`${this.path}.new`, JSON.stringify({ ...bounds, maximized, fullscreen }));
      renameSync(`${this.path}.new`, this.path);
    } catch (error) {
      log.reason(`Cannot keep the place of a window in ${this.path}`, error)();
    }
  }
}
