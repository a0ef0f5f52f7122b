import type { MessageBox } from '../contract/message-box';

/** The timeline above the box. */
type Timeline = { readonly appId: string };

const boxes = new WeakMap<Timeline, PromiseWithResolvers<MessageBox>>();

function entryOf(app: Timeline): PromiseWithResolvers<MessageBox> {
  const known = boxes.get(app);
  if (known) return known;
  const entry = Promise.withResolvers<MessageBox>();
  boxes.set(app, entry);
  return entry;
}

/** The box below a timeline, as soon as it is ready; by it, a message above can be answered. */
export const messageBoxOf = (app: Timeline): Promise<MessageBox> => entryOf(app).promise;

/** A later one takes the place of the one before. */
export function registerMessageBox(app: Timeline, box: MessageBox): void {
  entryOf(app).resolve(box);
  boxes.delete(app);
  entryOf(app).resolve(box);
}
