import type { Person } from '#api/messages/contacts';
import { VcardAddress, VcardList, VcardPerson } from '#api/messages/presence';
import { groupId } from '../company/ids';
import type { EntityStore } from '../entities/store';
import type { ChatUser } from './users';

/** Whom the pages have a picture of. */
const portraits = ['anna', 'david', 'jonas', 'miriam'];

/** Business cards as the company knows its people; who holds the present version gets none. */
export function describeCards(
  users: readonly ChatUser[],
  company: EntityStore,
  pagesUrl: string | undefined,
  known: ReadonlyMap<string, string | undefined> = new Map(),
): VcardList {
  const vcards = users.flatMap(({ jid, personId, name, department }) => {
    const person = company.get('Contact', personId) as Person | undefined;
    if (!person) return [];
    const { salutation, firstName, lastName, position, personAddress: address } = person;
    const portrait = portraits.find((first) => first === firstName?.toLowerCase());
    const imageId = person.personImages?.[0]?.documentId;
    const card = VcardPerson.of({
      jid,
      personId,
      vcardPersonUserType: 'User',
      gender: salutation === 'None' ? 'Unspecified' : salutation,
      fullDisplay: name,
      firstName,
      lastName,
      position,
      divisions: department,
      companyName: 'Orvane',
      personAddress: VcardAddress.of({
        phoneInternal: address?.internalNumber,
        phone1: address?.phone1,
        mobile1: address?.mobile1,
        email: address?.email,
      }),
      imageAttachementId: imageId,
      imageUrl: !imageId && portrait && pagesUrl ? `${pagesUrl}assets/samples/${portrait}.svg` : undefined,
      groupIds: department ? [groupId(department)] : [],
    });
    card.version = [name, salutation, position, address?.phone1, address?.mobile1, imageId ?? portrait].join(
      '|',
    );
    return known.get(jid) === card.version ? [] : [card];
  });
  return VcardList.of({ vcards });
}
