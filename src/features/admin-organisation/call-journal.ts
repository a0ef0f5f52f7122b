import { CallJournalSettings } from '#api/messages/contacts';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields } from '#ui/forms/contract/fields';

/** A text that notes about calls can begin with; a group has its own, and so has a company. */
export const callJournalFields = describeFields(
  CallJournalSettings,
  {},
  {
    referenceOption: FieldTypes.StringNull(),
    template: FieldTypes.StringNull(0, { multiline: true }),
  },
);

export const callJournalGroup = {
  titleKey: 'generic.callJournal',
  fields: [
    { field: 'callJournalReferenceOptions', labelDescriptionKey: 'callJournalReferenceOptions.hint' },
    'callJournalSettings',
  ],
} as const;
