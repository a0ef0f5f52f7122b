import type { Data } from '#api/contract/messages';
import type { ChatMessageTypingIndication } from '#api/messages/chat-messages';
import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import type { ContactListItem, PresenceUpdate, VcardAddress, VcardPerson } from '#api/messages/presence';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { shownName } from '#foundation/contract/formats';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { PresenceStatusMapper } from './chat-status';
import type { ChatStatus } from './status-messages';

export type PhoneStatus = 'Online' | 'Dnd' | 'Talking' | 'BusyReworking' | 'Offline' | 'Unknown';

export type RingingStatus = 'RingingIncoming' | 'RingingOutgoing';

/** Everything that is known about how to reach one person right now; a change makes a new object. */
export class PersonPresence {
  readonly vcard?: Data<VcardPerson>;
  readonly lastSentChatMessage?: ChatMessageData;
  readonly lastReceivedChatMessage?: ChatMessageData;
  readonly typingIndication: ChatMessageTypingIndication = 'None';

  /** One of address and id may be missing. */
  constructor(
    readonly jid?: string,
    readonly personId?: number,
    readonly contact?: Data<ContactListItem>,
    readonly presence?: Data<PresenceUpdate>,
    readonly numberOfUnreadMessages = 0,
    readonly phoneStatus?: Data<PersonPhoneStatusUpdate>,
  ) {}

  /** The name that the user gave the contact wins. */
  get displayName(): string {
    const { contact, vcard, presence } = this;
    return shownName(contact?.name) || shownName(vcard?.fullDisplay) || shownName(presence?.name);
  }

  get nickName(): string {
    return this.vcard?.nickName ?? '';
  }

  get chatStatus(): ChatStatus | undefined {
    return PresenceStatusMapper.from(this.presence?.status);
  }

  get chatStatusMessage(): string {
    return this.presence?.status?.message ?? '';
  }

  get simplePhoneStatus(): PhoneStatus {
    const phone = this.phoneStatus;
    if (!phone) return 'Unknown';
    if (!phone.online) return 'Offline';
    if (phone.talking) return 'Talking';
    if (phone.dnd) return 'Dnd';
    return phone.busyUntil > 0 ? 'BusyReworking' : 'Online';
  }

  get ringingStatus(): RingingStatus | undefined {
    if (!this.phoneStatus?.ringing) return undefined;
    return this.phoneStatus.ringingIncomingCall ? 'RingingIncoming' : 'RingingOutgoing';
  }

  get inCall(): boolean {
    return !!this.phoneStatus?.talking || !!this.phoneStatus?.ringing;
  }

  get internalNumber(): string {
    return this.vcard?.personAddress?.phoneInternal ?? '';
  }

  get groups(): readonly string[] {
    return this.contact?.groups ?? [];
  }

  isInGroup(name: string): boolean {
    return this.groups.includes(name);
  }

  names(): string[] {
    return [this.displayName, this.nickName, this.vcard?.fullDisplay ?? ''];
  }

  /** By which people know each other. */
  namesAndNumbers(): string[] {
    const { vcard } = this;
    const numbers = [vcard?.personAddress, vcard?.companyAddress].flatMap(phoneNumbersOf);
    // People type numbers without the blanks in them.
    return [...this.names(), ...numbers, ...numbers.map(PhonenumberHelper.getOnlyDigits)];
  }

  searchFieldValues(): string[] {
    const { vcard, jid = '' } = this;
    return [...this.names(), jid, vcard?.position ?? '', vcard?.companyName ?? ''];
  }

  searchFieldValuesWithPhone(): string[] {
    return [...this.namesAndNumbers(), ...this.searchFieldValues()];
  }

  withJidPersonId(jid: string | undefined, personId: number | undefined): PersonPresence {
    return this.with({ jid, personId });
  }

  withContact(contact: Data<ContactListItem> | undefined): PersonPresence {
    return this.with({ contact });
  }

  withPresence(presence: Data<PresenceUpdate> | undefined): PersonPresence {
    return this.with({ presence });
  }

  withPhoneStatus(phoneStatus: Data<PersonPhoneStatusUpdate> | undefined): PersonPresence {
    return this.with({ phoneStatus });
  }

  withVcard(vcard: Data<VcardPerson> | undefined): PersonPresence {
    return this.with({ vcard });
  }

  withTypingIndication(typingIndication: ChatMessageTypingIndication): PersonPresence {
    return this.with({ typingIndication });
  }

  withNumberOfUnreadMessages(numberOfUnreadMessages: number): PersonPresence {
    return this.with({ numberOfUnreadMessages });
  }

  withLastChatMessages(
    sent: ChatMessageData | undefined,
    received: ChatMessageData | undefined,
  ): PersonPresence {
    return this.with({ lastSentChatMessage: sent, lastReceivedChatMessage: received });
  }

  private with(changes: Partial<PersonPresence>): PersonPresence {
    return Object.assign(Object.create(PersonPresence.prototype), this, changes);
  }
}

const phoneNumberFields = [
  'phoneInternal',
  'phone1',
  'phone2',
  'phone3',
  'mobile1',
  'mobile2',
  'phonePrivate',
  'mobilePrivate',
] as const satisfies (keyof Data<VcardAddress>)[];

/** Whatever can be called; fax machines can't. */
export const phoneNumbersOf = (address: Data<VcardAddress> | undefined): string[] =>
  phoneNumberFields.flatMap((field) => address?.[field]?.trim() || []);
