import type { Sampler } from './field';
import { layoutOf, type Message, type MessageClass } from './message';

/** A message in which every field holds something, and no two of them the same. */
export function sampleOf<T extends Message>(type: MessageClass<T>): T {
  let count = 0;
  let depth = 0;
  const sampler: Sampler = {
    next: () => ++count,
    message: (nested) => (depth < 3 ? fill(nested) : undefined),
  };
  function fill(nested: MessageClass): Message {
    depth++;
    const { fields, standsAlone, members } = layoutOf(nested);
    const message = standsAlone || !members[0] ? new nested() : fill(members[0].type);
    for (const { name, kind } of fields) Object.assign(message, { [name]: kind.sample(sampler) });
    depth--;
    return message;
  }
  return fill(type) as T;
}
