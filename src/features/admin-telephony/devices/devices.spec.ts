import { expect, it } from 'vitest';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { DeviceDetails } from '#api/messages/device-administration';
import { AnsweringMachine, Fax } from '#api/messages/devices';
import { FormState } from '#ui/forms/contract/form-state';
import { deviceDetailsFields } from './device-fields';
import { deviceScreen } from './device-screen';

it.each([
  ['device.messageSoundFileId', { messageId: 0, messageSoundFileId: 9 }],
  ['device.messageId', { messageId: 9, messageSoundFileId: 0 }],
])('a new greeting replaces what callers have heard before: %s', (path, expected) => {
  const device = AnsweringMachine.of({ id: 1, messageId: 5, messageSoundFileId: 6 });
  const objects = [DeviceDetails.of({ device })];
  const form = new FormState<DeviceDetails>({ fields: deviceDetailsFields, objects, editAllowed: true });
  form.setMode('Modify');
  form.field(path).set(9);
  const request = DaoUpdateRequest.of(form.changes());
  deviceScreen.onBeforeUpdateSend?.(request, form as never);
  expect((request.updateData as DeviceDetails).device).toMatchObject(expected);
  expect(request.updateFields?.toSorted()).toEqual(['device.messageId', 'device.messageSoundFileId']);
});

it.each([
  ['a new one without a name', {}, {}, ['device.name']],
  ['a new one of somebody', {}, { personId: 3 }, []],
  ['one that never had a name', { id: 1 }, { active: true }, []],
  ['one that loses its name', { id: 1, name: 'Fax' }, { name: '' }, ['device.name']],
  ['one that loses its person', { id: 1, personId: 3 }, { personId: 0 }, ['device.personId']],
])('people find each device again: %s', (_, stored, changes, wrong) => {
  const objects = [DeviceDetails.of({ device: Fax.of(stored) })];
  const content = { fields: deviceDetailsFields, objects, editAllowed: true };
  const form = new FormState<DeviceDetails>(content, deviceScreen.customValidatorByFieldName);
  form.setMode('Modify');
  for (const [name, value] of Object.entries(changes)) form.field(`device.${name}`).set(value);
  form.check();
  expect([...form.wrong().keys()]).toEqual(wrong);
});
