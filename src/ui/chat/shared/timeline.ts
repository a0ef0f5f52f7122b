import type { EntryViews, MessageBoxFactory } from '../../timeline/contract/entry-view';

/** What timelines show of the chat. */
export const chatEntryViews: EntryViews = {};

export const createMessageBox: MessageBoxFactory | undefined = undefined;
