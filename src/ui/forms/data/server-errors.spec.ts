// @vitest-environment node
import { expect, it } from 'vitest';
import { DaoUpdateResponse, FieldErrors, UpdateError, UpdateErrors } from '#api/messages/data-access';
import { Route, TimedRedirect } from '#api/messages/routes';
import { FieldTypes } from '../contract/field-types';
import { describeFields } from '../contract/fields';
import { formErrors } from './server-errors';

const redirects = describeFields(TimedRedirect, {}, { dayTypeMo: FieldTypes.BooleanNotNull });
const fields = describeFields(
  Route,
  {},
  {
    companyId: FieldTypes.IntNull(),
    timedRedirects: FieldTypes.List(FieldTypes.InlineNotNull(redirects)),
  },
);

it.each([
  ['timedRedirectList', 'timedRedirects'],
  ['timedRedirectList[1].dayTypeMo', 'timedRedirects[1].dayTypeMo'],
  ['company', 'companyId'],
  ['unheardOf', 'unheardOf'],
])('an error of the server at %s stands at %s', (name, path) => {
  const fieldErrors = new Map([[name, new UpdateErrors()]]);
  const answer = DaoUpdateResponse.of({ fieldErrors: new Map([['1', FieldErrors.of({ fieldErrors })]]) });
  expect([...formErrors(fields, answer, () => undefined).byField.keys()]).toEqual([path]);
});

it('what the server says by a word of its own stands at the field that it is about, in ours', () => {
  const errors = [UpdateError.of({ message: 'tooWeak' }), UpdateError.of({ message: 'Closed today.' })];
  const answer = DaoUpdateResponse.of({ globalErrors: UpdateErrors.of({ errors }) });
  const refusals = { tooWeak: { field: 'companyId', messageKey: 'password.weak' } };
  const { byField, global } = formErrors(fields, answer, () => undefined, refusals);
  expect(byField).toEqual(new Map([['companyId', [{ message: 'password.weak' }]]]));
  expect(global).toMatchObject([{ message: 'Closed today.' }]);
});
