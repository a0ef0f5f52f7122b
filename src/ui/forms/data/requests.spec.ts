import { expect, it } from 'vitest';
import { CustomFieldDefinitions } from '#api/messages/custom-fields';
import { DaoQueryResponse } from '#api/messages/data-access';
import { mayDo } from '../contract/list-details';
import { toListResult } from './requests';

it('what an answer says of single entities holds for them', () => {
  const [phone, desk] = [CustomFieldDefinitions.of({ id: 1 }), CustomFieldDefinitions.of({ id: 2 })];
  const { customFieldsOf, security } = toListResult(
    DaoQueryResponse.of({
      globalAccessRight: 'ReadWrite',
      acessRights: new Map([
        ['7', 'Read'],
        ['8', 'ReadWriteDelete'],
      ]),
      globalWriteFieldList: ['ApiWrite'],
      writeFieldLists: new Map([['8', ['ApiWriteVip']]]),
      customFieldDefinitions: new Map([
        ['phone', phone],
        ['desk', desk],
      ]),
      entityIdToCustomFieldDefinitions: new Map([
        ['8', ['desk']],
        ['0', ['phone']],
      ]),
    }),
  );
  const rights = [7, 8, 9].map((id) => [mayDo('Write', security, id), mayDo('Delete', security, id)]);
  expect(rights).toEqual([
    [false, false],
    [true, false],
    [true, false],
  ]);
  expect(security.getWriteFieldListsFor(7)).toEqual(['ApiWrite']);
  expect(security.getWriteFieldListsFor(8)).toEqual(['ApiWrite', 'ApiWriteVip']);
  expect(customFieldsOf?.(8)).toEqual([desk]);
  expect(customFieldsOf?.(undefined)).toEqual([phone]);
});
