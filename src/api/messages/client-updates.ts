/** What has changed in the applications, and whether a desktop application may update itself. */
import { inUsedLanguage } from '#foundation/i18n/locale';
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  list,
  type MemberOf,
  Message,
  map,
  one,
  optionalBool,
  optionalInt64,
  Text,
  text,
} from '../codec/fields';

/** Whom a change concerns. */
export type ChangeScope = MemberOf<typeof ChangeScope>;
export const ChangeScope = enumeration('ChangeScope', [
  'General',
  'ApiV1',
  'ApiV2',
  'FrontendV1',
  'FrontendV2',
  'FrontendV2ElectronOnly',
  'FrontendV2BrowserOnly',
  'iOSApp',
  'AndroidApp',
  'iOSAndroidApp',
]);

export class ChangeLogEntry extends Message {
  static override className = 'ChangeLogEntry';
  static override wireOrder = [3, 5, 6, 2, 7, 4];

  id = text('id', 2);
  date = date('date', 3);
  titles_i18n = map(Text, 'titles_i18n', 4);
  descriptions_i18n = map(Text, 'descriptions_i18n', 5);
  scope = one(ChangeScope, 'scope', 6, 'General');
  frontendVersion = text('frontendVersion', 7);

  get titles() {
    return inUsedLanguage(this.titles_i18n);
  }

  get descriptions() {
    return inUsedLanguage(this.descriptions_i18n);
  }
}

export class ChangeLogEntryRequest extends Message {
  static override className = 'ChangeLogEntryRequest';
  static override tag = { ch: 'ChangeLogEntryRequest' };
  static override wireOrder = [4, 3, 2];

  /** Only changes that this version of the client has; or only the others, when negated. */
  supportsClientVersion = text('supportsClientVersion', 2);
  negateSupportsClientVersion = bool('negateSupportsClientVersion', 3);
  scope = list(ChangeScope, 'scope', 4);
}

export type Pvx2ClientUpdatePlatform = MemberOf<typeof Pvx2ClientUpdatePlatform>;
export const Pvx2ClientUpdatePlatform = enumeration('Pvx2ClientUpdatePlatform', [
  'None',
  'MacArm',
  'MacIntel',
  'Windows',
  'Linux',
]);

/** A desktop application asks before it fetches an update. */
export class Pvx2ClientUpdateInfoRequest extends Message {
  static override className = 'Pvx2ClientUpdateInfoRequest';

  version = text('version', 2);
  platform = one(Pvx2ClientUpdatePlatform, 'platform', 3);
}

export class Pvx2ClientUpdateInfoResponse extends Message {
  static override className = 'Pvx2ClientUpdateInfoResponse';

  updateAllowed = optionalBool('updateAllowed', 2);
  /** Only with this does a refusal put the update off. */
  checkAgainAfterMs = optionalInt64('checkAgainAfterMs', 3);
}

contents({
  1380: ChangeLogEntryRequest,
  1381: Pvx2ClientUpdateInfoRequest,
  1382: Pvx2ClientUpdateInfoResponse,
});

entities({ 1405: ChangeLogEntry });
