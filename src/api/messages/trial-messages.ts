/** Nothing here uses these messages. Servers know them, to try out families of messages and lists in pages. */
import {
  contents,
  enumeration,
  family,
  int32,
  int64,
  type MemberOf,
  Message,
  map,
  one,
  Text,
  text,
} from '../codec/fields';

export type DummyEnum = MemberOf<typeof DummyEnum>;
export const DummyEnum = enumeration('DummyEnum', ['None', 'Value1', 'Value2']);

export class DummyContact extends Message {
  static override className = 'DummyContact';

  id = int64('id', 4);
}

export class DummyPerson extends DummyContact {
  static override className = 'DummyPerson';
  static override wireOrder = [2, 3, 5, 4];

  firstName = text('firstName', 2);
  lastName = text('lastName', 3);
  dummyEnum = one(DummyEnum, 'dummyEnum', 4, 'None');
  dummyMap = map(Text, 'dummyMap', 5);
}

export class DummyCompany extends DummyContact {
  static override className = 'DummyCompany';

  companyName = text('companyName', 2);
  innerContact = one(DummyPerson, 'innerContact', 3);
}

export type ContactType = MemberOf<typeof ContactType>;
export const ContactType = enumeration('ContactType', ['Person', 'Company']);

export class ListQuery extends Message {
  static override className = 'ListQuery';

  page = int32('page', 2);
  pageSize = int32('pageSize', 3);
  searchQuery = text('searchQuery', 4);
  contactType = one(ContactType, 'contactType', 5);
  fakeWaitMsecs = int64('fakeWaitMsecs', 6);
}

export class ListResponse extends Message {
  static override className = 'ListResponse';

  page = int32('page', 2);
  pageNum = int32('pageNum', 3);
  fullListSize = int32('fullListSize', 4);
  comment = text('comment', 5);
}

family(DummyContact, { 3: DummyPerson, 2: DummyCompany });

contents({ 1420: DummyContact, 1421: ListQuery, 1422: ListResponse });
