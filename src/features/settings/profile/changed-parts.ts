import type { StatusChangedField } from '#api/messages/telephony-settings';

const parts = {
  name: /^(Name|Icon|QuickDialNumber)$/,
  dnd: /^(Dnd|Message|BusyWhileTalking|DndWait|BusyWait|NeverIgnoreBusyWhileTalking|Ignore\w+)$/,
  redirect: /^(Next\w+|\w+Destination|\w+AnsweringMachine|Redirect\w+)$/,
  line: /^(ActiveVoipRoute|Dialout\w+)$/,
  chat: /^PushChat\w+$/,
} as const;

export type ProfilePart = keyof typeof parts | 'other';

/** What of a profile was changed since it was loaded, in the words of the settings page. */
export function changedParts(changes: readonly StatusChangedField[] = []): readonly ProfilePart[] {
  const found = changes.map(({ fieldName = '' }): ProfilePart => {
    const [part] = Object.entries(parts).find(([, fields]) => fields.test(fieldName)) ?? [];
    return (part as ProfilePart | undefined) ?? 'other';
  });
  return [...new Set(found)];
}
