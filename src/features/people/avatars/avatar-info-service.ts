import { distinctUntilChanged, EMPTY, filter, map, merge, type Observable } from 'rxjs';
import type { ApiClientService } from '#api/contract/api-client';
import type { ChatService } from '#features/chat/contract/chat';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IDataEvent } from '#foundation/contract/events';
import { shownName } from '#foundation/contract/formats';
import { firstValueFrom } from '#foundation/contract/helpers';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { initialsOf } from '#ui/widgets/avatar';
import { type AvatarInfo, AvatarInfoService } from '../contract/avatar-info';
import type { PersonPresence, PresenceService } from '../contract/presence';
import { isPersonCard, type Vcard, type VcardService } from '../contract/vcards';
import { getUserTypeFromEntityDisplay } from '../displays/user-type';
import { keysOf } from '../presence/person-store';
import { within } from '../shared/within';
import { RoomAvatars } from './room-avatars';

const defaultTimeout = 35_000;

export interface AvatarSources {
  readonly api: Pick<ApiClientService, 'getAttachmentDownloadUrl'>;
  readonly chat: Pick<ChatService, 'isChatRoom' | 'onChatRooms'>;
  readonly presence: Pick<PresenceService, 'getPersonPresenceCached' | 'onPersonPresenceUpdate'>;
  readonly vcards: VcardService;
  readonly displays: EntityDisplayService;
  /** Companies go by their short names. */
  readonly shortCompanyNames?: IDataEvent<boolean>;
}

/** Puts names and pictures together from business cards, presence and what answers of the server mention. */
export class AvatarInfoServiceImpl extends AvatarInfoService {
  private readonly rooms: RoomAvatars;

  constructor(private readonly sources: AvatarSources) {
    super();
    this.rooms = new RoomAvatars(sources.chat, (id) => sources.api.getAttachmentDownloadUrl(id));
  }

  async getAvatarInfo(
    contactId = 0,
    jid = '',
    { timeoutMsecs = defaultTimeout, isRoom = false } = {},
  ): Promise<AvatarInfo | undefined> {
    if (isRoom) return this.rooms.getRoomAvatarInfo(jid, timeoutMsecs);
    const known = this.getAvatarInfoCached(contactId, jid);
    if (known?.vcard) return known;
    try {
      return await firstValueFrom(this.observeAvatarInfo(contactId, jid, { timeoutMsecs }));
    } catch {
      return undefined;
    }
  }

  observeAvatarInfo(contactId = 0, jid = '', { timeoutMsecs = defaultTimeout } = {}): Observable<AvatarInfo> {
    const keys = keysOf(jid, contactId);
    const { chat, displays, presence, shortCompanyNames, vcards } = this.sources;
    if (!keys.length || chat.isChatRoom(jid)) return EMPTY;
    const concerned = (person: PersonPresence) =>
      keysOf(person.jid, person.personId).some((key) => keys.includes(key));
    return merge(
      contactId > 0 ? displays.observeById('Contact', contactId) : EMPTY,
      shortCompanyNames?.observe() ?? EMPTY,
      presence.onPersonPresenceUpdate.observe().pipe(filter((persons) => persons.some(concerned))),
      vcards.observeVcard(0, contactId, jid),
    ).pipe(
      map(() => this.getAvatarInfoCached(contactId, jid)),
      filter((info) => info !== undefined),
      distinctUntilChanged(isSame),
      within(timeoutMsecs, `the avatar of ${keys.join()}`),
    );
  }

  getAvatarInfoCached(contactId = 0, jid = ''): AvatarInfo | undefined {
    const person = this.sources.presence.getPersonPresenceCached(jid, contactId);
    const card = this.sources.vcards.getVcardCached(contactId, jid) ?? person?.vcard;
    return mergeInfo(
      card && this.getAvatarInfoFromVcard(card, person),
      this.getAvatarInfoFromEntityDisplay(contactId),
    );
  }

  haveAvatar(contactId = 0, jid = ''): boolean {
    const card = this.sources.vcards.getVcardCached(contactId, jid);
    if (card?.imageAttachementId || card?.imageDataBase64) return true;
    const id = card ? (isPersonCard(card) ? card.personId : card.contactId) : 0;
    return Number(this.sources.displays.get('Contact', id || contactId)?.imageAttachmentId ?? 0) > 0;
  }

  private getAvatarInfoFromVcard(card: Vcard, personPresence: PersonPresence | undefined): AvatarInfo {
    const avatarUrl = this.avatarUrlFor(card);
    if (!isPersonCard(card)) {
      const { contactId, name } = card;
      const displayName = this.shortName(contactId) || name;
      return { contactId, type: 'Company', displayName, avatarUrl, vcard: card };
    }
    const displayName = personPresence?.displayName || shownName(card.fullDisplay);
    return {
      contactId: card.personId,
      jid: card.jid,
      type: 'Person',
      userType: card.vcardPersonUserType,
      displayName,
      initials: initialsOf(displayName ?? ''),
      avatarUrl,
      personPresence,
      vcard: card,
    };
  }

  private getAvatarInfoFromEntityDisplay(contactId: number): AvatarInfo | undefined {
    const display = this.sources.displays.get('Contact', contactId);
    if (!display) return undefined;
    const { fullDisplay = '', imageAttachmentId, type } = display;
    return {
      contactId,
      type: type === 'Person' || type === 'Company' ? type : undefined,
      userType: type === 'Person' ? getUserTypeFromEntityDisplay(display) : undefined,
      displayName: this.shortName(contactId) || fullDisplay,
      initials: initialsOf(fullDisplay),
      avatarUrl: imageAttachmentId ? this.sources.api.getAttachmentDownloadUrl(imageAttachmentId) : undefined,
    };
  }

  private shortName(contactId: number): string | undefined {
    const { displays, shortCompanyNames } = this.sources;
    const display = shortCompanyNames?.value ? displays.get('Contact', contactId) : undefined;
    return display?.type === 'Company' ? display.shortDisplay : undefined;
  }

  private avatarUrlFor(card: Vcard): string | undefined {
    const { imageDataMimeType: type, imageDataBase64: data, imageAttachementId: id, imageUrl } = card;
    if (type && data) return `data:${type};base64,${data}`;
    return id ? this.sources.api.getAttachmentDownloadUrl(id) : imageUrl || undefined;
  }
}

/** The first one is the better informed. */
function mergeInfo(first?: AvatarInfo, second?: AvatarInfo): AvatarInfo | undefined {
  if (!first || !second) return first ?? second;
  const given = Object.entries(first).filter(([, value]) => value);
  return { ...second, ...Object.fromEntries(given) };
}

/** Presences and cards are replaced when they change. */
const isSame = (a: AvatarInfo, b: AvatarInfo) =>
  a.personPresence === b.personPresence &&
  a.vcard === b.vcard &&
  EqualityHelper.equals({ ...a, personPresence: 0, vcard: 0 }, { ...b, personPresence: 0, vcard: 0 });
