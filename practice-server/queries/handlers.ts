import type { Server } from '../server';
import type { Handler } from './exchange';

/** Everything that can be asked, by its path. */
export function createHandlers(_server: Server): ReadonlyMap<string, Handler> {
  return new Map<string, Handler>();
}
