/** One call rings on many phones at once: passes on together what has changed at the same moment, each thing once. */
export function gather<T>(pass: (changed: ReadonlySet<T>) => void): (one: T) => void {
  let changed = new Set<T>();
  return (one) => {
    if (!changed.size) {
      queueMicrotask(() => {
        const all = changed;
        changed = new Set();
        pass(all);
      });
    }
    changed.add(one);
  };
}
