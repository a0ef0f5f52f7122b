// @vitest-environment node
import { expect, it } from 'vitest';
import { Address, Company, Person } from '#api/messages/contacts';
import { numbersOfContact } from './contact-numbers';

it('somebody is called by each number once', () => {
  const address = Address.of({ phone1: '+49 231 55010', mobile1: ' ', mobile2: '0171 1' });
  const company = Company.of({ billingAddress: address, shippingAddress: address });
  expect(numbersOfContact(company)).toEqual(['+49 231 55010', '0171 1']);
  expect(numbersOfContact(Person.of({}))).toEqual([]);
});
