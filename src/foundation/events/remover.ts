import type { Remover } from '../contract/events';

/** Undoes once, however often it is called. */
export function onceOnly(undo: () => void): Remover {
  let done = false;
  return () => {
    if (done) return;
    done = true;
    undo();
  };
}
