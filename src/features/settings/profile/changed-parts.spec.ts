import { expect, it } from 'vitest';
import { StatusChangedField } from '#api/messages/telephony-settings';
import { changedParts } from './changed-parts';

it('names each changed part of a profile once', () => {
  const fields = [
    'Dnd',
    'Message',
    'NextDestination',
    'BusyAnsweringMachine',
    'DialoutNumber',
    'Content',
  ] as const;
  const changes = fields.map((fieldName) => StatusChangedField.of({ fieldName }));
  expect(changedParts(changes)).toEqual(['dnd', 'redirect', 'line', 'other']);
});
