import { vi } from 'vitest';

const { waitFor } = vi;

/** What takes a moment takes seconds on a machine that does other things besides. */
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 10_000, ...options });
