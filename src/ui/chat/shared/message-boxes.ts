import type { AppRef } from '../../shell/contract/layout';
import type { MessageBox } from '../contract/message-box';

const boxes = new WeakMap<object, PromiseWithResolvers<MessageBox>>();

function entryOf(app: AppRef): PromiseWithResolvers<MessageBox> {
  const known = boxes.get(app);
  if (known) return known;
  const entry = Promise.withResolvers<MessageBox>();
  boxes.set(app, entry);
  return entry;
}

/** The box below a timeline, as soon as it is ready; by it, a message above can be answered. */
export const messageBoxOf = (app: AppRef): Promise<MessageBox> => entryOf(app).promise;

export const registerMessageBox = (app: AppRef, box: MessageBox): void => entryOf(app).resolve(box);
