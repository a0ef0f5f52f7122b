// @vitest-environment node
import { expect, it } from 'vitest';
import type { ApiClientService } from '#api/contract/api-client';
import {
  AutoconfigDevice,
  AutoconfigDeviceButton,
  AutoconfigDeviceDetails,
  ButtonConfiguration,
} from '#api/messages/autoconfig-devices';
import {
  type DaoQueryRequest,
  DaoQueryResponse,
  DaoUpdateRequest,
  DaoUpdateResponse,
  FieldErrors,
  UpdateError,
  UpdateErrors,
} from '#api/messages/data-access';
import type { Query } from '#api/messages/envelope';
import { pasteRequest } from './key-actions';
import { isMacAddress } from './mac-address';
import { commonButtons } from './phone-actions';
import { readReplacements, replaceMacs } from './replace-phones';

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
    readReplacements(
      '0C:38:3E:00:10:00 0c383e001111\n\n0c-38-3e-00-10-37; 0c383e002222; Modell 33\n-, 0c383e003333',
    ),
  ).toEqual([
    { oldMac: '0c383e001000', newMac: '0c383e001111', deviceType: undefined },
    { oldMac: '0c383e001037', newMac: '0c383e002222', deviceType: 'Modell 33' },
    { oldMac: '-', newMac: '0c383e003333', deviceType: undefined },
  ]);
});

it.each([
  ['0C383E001000', true],
  ['0c383e00100', false],
  ['0c383e00100g', false],
])('knows whether a phone can have the address %s', (address, expected) => {
  expect(isMacAddress(address)).toBe(expected);
});

const [one, other] = ['0c383e001000', '0c383e001111'];

it.each([
  ['lets two phones swap their places', `${one} ${other}\n${other} ${one}`, [other, one], []],
  [
    'leaves two phones their addresses when the server refuses that, and says why',
    `${one} ${other} Toaster\n${other} ${one}`,
    [one, other],
    [`${one} No such model`, `${other} Taken`],
  ],
  [
    'gives the first phone its address back when the second can have no other',
    `${one} ${other}\n${other} ${one} Toaster`,
    [one, other],
    [`${one} No such model`, `${other} No such model`],
  ],
])('%s', async (_name, pairs, expected, problems) => {
  const addresses = new Map([
    [1, one],
    [2, other],
  ]);
  const refuse = (message: string) => {
    const errors = UpdateErrors.of({ errors: [UpdateError.of({ message })] });
    const fieldErrors = new Map([['1', FieldErrors.of({ fieldErrors: new Map([['macaddress', errors]]) })]]);
    return DaoUpdateResponse.of({ fieldErrors });
  };
  const api = {
    simplePromiseSingleResponse: async (_: unknown, { content }: Query) => {
      if (content instanceof DaoUpdateRequest) {
        const { autoconfigDevice } = content.updateData as AutoconfigDeviceDetails;
        const [id, address] = [Number(content.ids?.[0]), autoconfigDevice?.macaddress ?? ''];
        if (autoconfigDevice?.deviceType === 'Toaster') return refuse('No such model');
        if (address && [...addresses].some(([phone, its]) => phone !== id && its === address))
          return refuse('Taken');
        addresses.set(id, address);
        return DaoUpdateResponse.of({ success: true });
      }
      const wanted = (content as DaoQueryRequest).searchQuery;
      const full = [...addresses].filter(([, macaddress]) => macaddress === wanted);
      return DaoQueryResponse.of({
        full: full.map(([id, macaddress]) =>
          AutoconfigDeviceDetails.of({ autoconfigDevice: AutoconfigDevice.of({ id, macaddress }) }),
        ),
      });
    },
  };
  const failures = await replaceMacs(api as unknown as ApiClientService, pairs);
  expect(failures.map(({ subject, messageKey }) => `${subject} ${messageKey}`)).toEqual(problems);
  expect([...addresses.values()]).toEqual(expected);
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
