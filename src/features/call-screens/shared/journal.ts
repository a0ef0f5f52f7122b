export { CallJournalComponent } from '../journal/call-journal.component';
export { type CallSummary, getCallJournalDetails, mailOf } from '../journal/call-summary';
export { JournalDrafts } from '../journal/journal-drafts';
