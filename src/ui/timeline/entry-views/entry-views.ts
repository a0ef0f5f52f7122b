import type { EntryViews } from '../contract/entry-view';
import { FaxEntryComponent } from '../fax/fax-entry.component';
import { CallEntryComponent } from './call-entry.component';
import { PlainEntryComponent } from './plain-entry.component';

/** What this folder draws itself; the rest comes from the chat. */
export const ownEntryViews: EntryViews = {
  Call: CallEntryComponent,
  OutgoingFax: FaxEntryComponent,
  Document: PlainEntryComponent,
  Event: PlainEntryComponent,
  Task: PlainEntryComponent,
};
