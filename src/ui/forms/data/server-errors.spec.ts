// @vitest-environment node
import { expect, it } from 'vitest';
import { DaoUpdateResponse, FieldErrors, UpdateErrors } from '#api/messages/data-access';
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
