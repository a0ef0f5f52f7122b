import type { EntryViews } from '../contract/entry-view';
import { FaxStatusComponent } from '../fax/fax-status.component';
import { TimelineEntryCallComponent } from './call-entry.component';
import { PlainEntryComponent } from './plain-entry.component';

/** What this folder draws itself; the rest comes from the chat. */
export const ownEntryViews: EntryViews = {
  Call: TimelineEntryCallComponent,
  OutgoingFax: FaxStatusComponent,
  Document: PlainEntryComponent,
  Event: PlainEntryComponent,
  Task: PlainEntryComponent,
};
