import type { Observable } from 'rxjs';
import type { VcardPersonUserType } from '#api/messages/presence';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import type { PersonPresence } from './person-presence';
import type { Vcard } from './vcards';

export type AvatarType = 'Person' | 'Company';

/** `None` is the name alone. */
export type AvatarSize =
  'None' | 'VeryTiny' | 'Tiny' | 'Small' | 'Medium' | 'Large' | 'MXLarge' | 'XLarge' | 'XXLarge';

export const shortNameForCompanyEntityDisplay: StoredSettingInfo<boolean> = {
  key: 'shortNameForCompanyEntityDisplay',
  storeLocation: 'Server',
  defaultValue: false,
};

/** What an avatar is drawn from. */
export interface AvatarInfo {
  readonly contactId?: number;
  readonly jid?: string;
  readonly type?: AvatarType;
  readonly userType?: VcardPersonUserType;
  readonly displayName?: string;
  readonly initials?: string;
  readonly avatarUrl?: string;
  readonly personPresence?: PersonPresence;
  readonly vcard?: Vcard;
}

/** Names and pictures of persons, companies and rooms, by contact id, by chat address or by both. */
export abstract class AvatarInfoService {
  /** Nothing when nothing is known in time; it never fails. */
  abstract getAvatarInfo(
    contactId?: number,
    jid?: string,
    options?: { timeoutMsecs?: number; isRoom?: boolean; size?: AvatarSize },
  ): Promise<AvatarInfo | undefined>;
  abstract observeAvatarInfo(
    contactId?: number,
    jid?: string,
    options?: { timeoutMsecs?: number; size?: AvatarSize },
  ): Observable<AvatarInfo>;
  abstract getAvatarInfoCached(contactId?: number, jid?: string, size?: AvatarSize): AvatarInfo | undefined;
  abstract haveAvatar(contactId?: number, jid?: string): boolean;
}
