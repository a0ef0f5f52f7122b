import { expect, it } from 'vitest';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { DeviceDetails } from '#api/messages/device-administration';
import { AnsweringMachine } from '#api/messages/devices';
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
