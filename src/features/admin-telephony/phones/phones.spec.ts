// @vitest-environment node
import { expect, it } from 'vitest';
import {
  AutoconfigDeviceButton,
  AutoconfigDeviceDetails,
  ButtonConfiguration,
} from '#api/messages/autoconfig-devices';
import { pasteRequest } from './key-actions';
import { commonButtons } from './phone-actions';
import { readReplacements } from './replace-phones';

const phone = (...types: readonly ('Unlock' | 'Reregister' | 'FixLineKeys')[]) =>
  AutoconfigDeviceDetails.of({
    buttons: types.map((buttonType) => AutoconfigDeviceButton.of({ buttonType })),
  });

it('offers for several phones what can be done to each of them', () => {
  const common = (...phones: AutoconfigDeviceDetails[]) =>
    commonButtons(phones).map(({ buttonType }) => buttonType);
  expect(
    common(phone('Unlock', 'Reregister'), phone('Reregister', 'FixLineKeys'), phone('Reregister')),
  ).toEqual(['Reregister']);
  expect(common(phone('Unlock'), phone())).toEqual([]);
});

it('reads addresses however people write them', () => {
  expect(
    readReplacements('0C:38:3E:00:10:00 0c383e001111\n\n0c-38-3e-00-10-37; 0c383e002222; Modell 33'),
  ).toEqual([
    { oldMac: '0c383e001000', newMac: '0c383e001111', deviceType: undefined },
    { oldMac: '0c383e001037', newMac: '0c383e002222', deviceType: 'Modell 33' },
  ]);
});

it('pastes what a key does, but not the key', () => {
  const cut = ButtonConfiguration.of({
    id: 1,
    autoconfigDeviceId: 7,
    key: 'P1',
    name: 'Desk',
    number: '100',
  });
  const target = ButtonConfiguration.of({ id: 2, autoconfigDeviceId: 7, key: 'P2', name: 'Desk' });
  const { ids, updateData, updateFields } = pasteRequest(cut, target);
  expect({ ids, updateFields }).toEqual({ ids: [2], updateFields: ['number'] });
  expect(updateData).toMatchObject({ id: 2, number: '100' });
});
