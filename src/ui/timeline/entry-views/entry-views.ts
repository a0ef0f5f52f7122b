import type { EntryViews } from '../contract/entry-view';
import { CallEntryComponent } from './call-entry.component';

/** What this folder draws itself; the rest comes from the chat. */
export const ownEntryViews: EntryViews = {
  Call: CallEntryComponent,
};
