import { Injector } from '@angular/core';
import { expect, it } from 'vitest';
import { Address, Person, PersonImage } from '#api/messages/contacts';
import { User } from '#api/messages/users';
import { FieldTypes } from '../contract/field-types';
import { describeFields, key } from '../contract/fields';
import { copyInto } from './copies';

const text = FieldTypes.StringNull();
const image = describeFields(PersonImage, {}, { id: key, documentId: FieldTypes.IntNotNull() });
const fields = describeFields(
  Person,
  { ApiWrite: 'ApiWrite' },
  {
    id: key,
    lastName: text,
    employeeNumber: text,
    profession: text,
    position: text,
    usersIds: FieldTypes.Set(FieldTypes.LookupNull(User)),
    personAddress: FieldTypes.InlineNull(describeFields(Address, {}, { phone1: text, chatId: text })),
    personImages: FieldTypes.Set(FieldTypes.InlineNotNull(image)),
  },
);
const jonas = Person.of({
  id: 7,
  lastName: 'Keller',
  employeeNumber: '12',
  profession: 'Painter',
  position: 'Sales',
  usersIds: [3],
  searchname: 'keller',
  personAddress: Address.of({ id: 602, phone1: '141', chatId: 'jonas' }),
  personImages: [PersonImage.of({ id: 8, documentId: 9, personId: 7 })],
});

it('a copy has what people see and can change of the original, and nothing else', () => {
  const screen = {
    copied: { employeeNumber: false, profession: true },
    form: [
      { fields: ['lastName', 'employeeNumber', 'personAddress.phone1', 'personImages'] },
      { fields: [{ field: 'usersIds', disabled: () => true }] },
      { visible: () => false, fields: ['position'] },
    ],
  };
  const created = Person.of({ companyId: 5, personAddress: new Address() });
  expect(copyInto(created, { fields, objects: [jonas] }, screen, Injector.NULL)).toEqual(
    Person.of({
      companyId: 5,
      lastName: 'Keller',
      profession: 'Painter',
      personAddress: Address.of({ phone1: '141' }),
      personImages: [PersonImage.of({ documentId: 9 })],
    }),
  );
});
