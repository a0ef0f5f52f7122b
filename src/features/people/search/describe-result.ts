import type { Data } from '#api/contract/messages';
import type { Company, Person } from '#api/messages/contacts';
import type { RouteBuddyListEntry } from '#api/messages/user-lists';
import { cardOfEntry, type LocalAddressbookSearchResult } from '#features/addressbooks/contract/search';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import type { DocumentationSearchResult } from '#features/documentation/contract/search';
import { PersonDisplayNameFormatter } from '#foundation/contract/formats';
import { AddressbookEntry } from '#host/contract/addressbooks';
import type { NavigationEntry } from '#ui/frame/contract/navigation';
import type { VcardPhoneNumber } from '../contract/dial-card';
import type { SearchObjectType } from '../contract/search';
import type { OutsideCompany } from '../shared/outside-company';
import type { RedialEntry } from './redials';
import type { FoundBuddy } from './sources';

/** What a row shows of a result, and what it stands for. */
export interface ResultView {
  readonly name: string;
  /** Keys of texts need translation. */
  readonly nameKey?: string;
  readonly detail?: string;
  readonly icon?: string;
  readonly image?: string;
  /** Somebody or something that can be called. */
  readonly target?: VcardPhoneNumber;
  readonly room?: ChatRoomPresence;
  readonly entry?: NavigationEntry;
  readonly topic?: DocumentationSearchResult;
}

const describe: Partial<Record<SearchObjectType, (item: never, companyOf?: OutsideCompany) => ResultView>> = {
  ChatRoomPresence: (room: ChatRoomPresence) => ({
    name: room.name,
    detail: room.chatRoomInfo.subject || room.description,
    icon: 'room',
    room,
  }),
  ContactList: ({ name = '', detail, jid, personId }: FoundBuddy) => ({
    name,
    detail,
    target: { jid, personId },
  }),
  Contact: (contact: Person | Company, companyOf) =>
    'firstName' in contact
      ? {
          name: PersonDisplayNameFormatter.getPersonDisplay(contact),
          detail:
            [companyOf?.(contact.companyId)?.fullDisplay, contact.position].filter(Boolean).join(', ') ||
            contact.personAddress?.phone1,
          target: { personId: contact.id, jid: contact.personAddress?.chatId },
        }
      : {
          name: contact.name ?? '',
          detail: contact.billingAddress?.location,
          icon: 'company',
          target: { companyId: contact.id },
        },
  RouteBuddy: ({ displayName, internalNumber, routeId, routeType }: Data<RouteBuddyListEntry>) => ({
    name: displayName ?? '',
    detail: internalNumber,
    icon: routeType === 'GroupRoute' ? 'headset' : 'route',
    target: { routeId },
  }),
  LocalAddressbookEntry: ({ displayName: name, entry }: LocalAddressbookSearchResult) => {
    const avatarImageUrl = AddressbookEntry.thumbnailDataUrl(entry);
    return {
      name,
      detail: entry.companyName === name ? entry.address?.location : entry.companyName,
      icon: entry.entryType === 'Company' ? 'company' : undefined,
      image: avatarImageUrl,
      target: { vcard: cardOfEntry(entry), options: { avatarImageUrl } },
    };
  },
  Redial: ({ displayValue: name, number: phoneNumber, personId, companyId }: RedialEntry) => ({
    name,
    detail: phoneNumber === name ? undefined : phoneNumber,
    icon: personId ? undefined : companyId ? 'company' : 'phone',
    target: { phoneNumber, personId, companyId },
  }),
  Documentation: (topic: DocumentationSearchResult) => ({
    name: topic.name,
    detail: topic.excerpt,
    icon: 'help',
    topic,
  }),
  NavigationApp: (entry: NavigationEntry) => ({
    name: '',
    nameKey: entry.translationKey,
    icon: entry.iconCssClass?.replace('icon-', '') ?? 'list',
    entry,
  }),
};

/** Results of kinds that another feature has brought are shown by their name. */
export function describeResult(
  type: SearchObjectType,
  item: unknown,
  companyOf?: OutsideCompany,
): ResultView {
  const own = describe[type];
  return own ? own(item as never, companyOf) : { name: String((item as { name?: unknown }).name ?? '') };
}
