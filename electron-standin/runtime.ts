import type { Chromium } from './chromium';
import type { X11Desktop } from './x11-desktop';

/** What runs outside of this process, from the moment the application is ready. */
export interface Runtime {
  readonly chromium: Chromium;
  readonly desktop: X11Desktop;
  /** Where pages ask the host something and wait; each adds its own id. */
  readonly questionUrl: string;
}

let current: Runtime | undefined;

export function runtime(): Runtime {
  if (!current) throw new Error('Not before the application is ready.');
  return current;
}

export function setRuntime(started: Runtime): void {
  current = started;
}
