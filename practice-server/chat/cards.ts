import type { Person } from '#api/messages/contacts';
import { VcardAddress, VcardList, VcardPerson } from '#api/messages/presence';
import type { User } from '#api/messages/users';
import { groupId } from '../company/ids';
import type { EntityStore } from '../entities/store';
import type { ChatUser } from './users';

/** Whom the pages have a picture of. */
const portraits = ['anna', 'david', 'jonas', 'miriam'];

/** Business cards as the company knows its people, for one of them; who holds the present version gets none. */
export function describeCards(
  users: readonly ChatUser[],
  company: EntityStore,
  pagesUrl: string | undefined,
  viewer: ChatUser,
  known: ReadonlyMap<string, string | undefined> = new Map(),
): VcardList {
  const settings = new Map((company.all('User') as User[]).map((user) => [user.personId, user.settings]));
  const vcards = users.flatMap(({ jid, personId, name, department }) => {
    const person = company.get('Contact', personId) as Person | undefined;
    if (!person) return [];
    const { salutation, firstName, lastName, position, personAddress: address } = person;
    /** All who ask are colleagues, so they miss only what is for nobody. */
    const shows = (detail: 'photo' | 'organization' | 'email' | 'phone1' | 'mobile1') =>
      jid === viewer.jid || settings.get(personId)?.[`${detail}Visibility`] !== 'None';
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
      ...(shows('organization') && { position, divisions: department, companyName: 'Orvane' }),
      personAddress: VcardAddress.of({
        phoneInternal: address?.internalNumber,
        ...(shows('phone1') && { phone1: address?.phone1 }),
        ...(shows('mobile1') && { mobile1: address?.mobile1 }),
        ...(shows('email') && { email: address?.email }),
      }),
      ...(shows('photo') && {
        imageAttachementId: imageId,
        imageUrl: !imageId && portrait && pagesUrl ? `${pagesUrl}assets/samples/${portrait}.svg` : undefined,
      }),
      groupIds: department ? [groupId(department)] : [],
    });
    const { phone1, mobile1, email } = card.personAddress!;
    const picture = shows('photo') && (imageId ?? portrait);
    card.version = [name, salutation, card.position, phone1, mobile1, email, picture].join('|');
    return known.get(jid) === card.version ? [] : [card];
  });
  return VcardList.of({ vcards });
}
