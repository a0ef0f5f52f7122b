import { expect, it } from 'vitest';
import { Tenant } from '#api/messages/contacts';
import { CustomStringFieldDefinition } from '#api/messages/custom-fields';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { FormState } from '#ui/forms/contract/form-state';
import { tenantFields, tenantScreen } from './tenants';

const text = (displayName: string, name?: string) => CustomStringFieldDefinition.of({ displayName, name });

function formFor(stored: readonly CustomStringFieldDefinition[]): FormState<Tenant> {
  const objects = [Tenant.of({ personCustomStringFields: [...stored] })];
  const form = new FormState<Tenant>(
    { fields: tenantFields, objects, editAllowed: true },
    tenantScreen.customValidatorByFieldName,
  );
  form.setMode('Modify');
  return form;
}

it('gives each field a name of its own, and leaves alone the one that may have values without one', () => {
  const stored = [text('Desk'), text('Parking space')];
  const form = formFor(stored);
  const list = form.field('personCustomStringFields');
  list.set([...stored, text('Key'), text('Key'), text("Driver's no. [EU]")]);
  list.setOrigins([0, 1, undefined, undefined, undefined]);
  const request = DaoUpdateRequest.of(form.changes());
  tenantScreen.onBeforeUpdateSend?.(request, form as never);
  const { personCustomStringFields: sent = [] } = request.updateData as Tenant;
  expect(sent.map(({ name }) => name || '')).toEqual(['Desk', '', 'Key', 'Key 2', 'Driver s no EU']);
});

it.each(["driver's licence", 'shoe size [EU]'])(
  'refuses the name %s, unless a field has it already',
  (name) => {
    const form = formFor([text('Desk', name), text('Locker', 'locker')]);
    form.field('personCustomStringFields[0].displayName').set('Place');
    expect(form.check()).toBe(true);
    form.field('personCustomStringFields[1].name').set(`new ${name}`);
    expect(form.check()).toBe(false);
  },
);

it('refuses a name that another field has', () => {
  const form = formFor([text('Desk', 'place'), text('Parking space', 'place')]);
  expect(form.check()).toBe(false);
  form.field('personCustomStringFields[1].name').set('parking');
  expect(form.check()).toBe(true);
});
