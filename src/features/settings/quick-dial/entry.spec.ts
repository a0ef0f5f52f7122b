import { expect, it } from 'vitest';
import { DaoUpdateResponse, FieldErrors, UpdateError, UpdateErrors } from '#api/messages/data-access';
import { entryFor, errorsOf } from './entry';

it('stores one target, whatever was typed for others before', () => {
  const typed = {
    displayName: ' Pforte ',
    contactId: 7,
    contactNumberType: 'personAddress.private',
    routeId: 3,
  };
  expect(entryFor('DialRoute', typed)).toEqual({ displayName: 'Pforte', keycode: 'NONE', routeId: 3 });
  expect(entryFor('DialContact', { ...typed, keycode: 'Alt+Shift+2' })).toEqual({
    displayName: 'Pforte',
    keycode: 'Alt+Shift+2',
    contactId: 7,
    contactNumberType: 'personAddress.phonePrivate',
  });
});

it('tells errors of this key from those of others', () => {
  const wrong = (message: string) => UpdateErrors.of({ errors: [UpdateError.of({ message })] });
  const fieldErrors = FieldErrors.of({
    fieldErrors: new Map([
      ['settings.quickDialKeys[2].forwardCallToTargetNumber', wrong('no number')],
      ['settings.quickDialKeys[0].targetNumber', wrong('too long')],
    ]),
  });
  const answer = DaoUpdateResponse.of({ fieldErrors: new Map([['7', fieldErrors]]) });
  const { byField, others } = errorsOf(answer, 2, {
    say: ({ message = '' }) => message,
    sayOf: (index, message) => `${index}: ${message}`,
  });
  expect([...byField]).toEqual([['forwardCallToTargetNumber', 'no number']]);
  expect(others).toEqual(['0: too long']);
});
