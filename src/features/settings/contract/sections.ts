import type { Type } from '@angular/core';
import type { UserRight } from '#api/messages/roles';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { DocuPageId } from '#features/documentation/contract/pages';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';

/** Where a change lands: in the active routing profile, on this device, or with the user on the server. */
export type SettingsStorageLocation = 'Profile' | 'Local' | 'Server' | 'User' | 'Route';

/** In the order of the page. The ids stand in links, so they never change. */
const chapterIds = [
  'accountSettings',
  'profile',
  'status',
  'telephony',
  'audioVideoDevices',
  'localAddressbooks',
  'presence',
  'application',
  'crmIntegration',
  'notifications',
  'extended',
] as const;

export type ChapterId = (typeof chapterIds)[number];

export type SectionId =
  | 'accountSettingsInner'
  | 'profileInner'
  | 'phoneStatus'
  | 'chatStatus'
  | 'reworking'
  | 'dialoutDevice'
  | 'activeRoute'
  | 'webRtcDevices'
  | 'dndKnockRedirect'
  | 'teamBooking'
  | 'ownAutoConfigDevices'
  | 'answeringMachine'
  | 'parallelDevices'
  | 'sipClients'
  | 'hideCallerId'
  | 'quickDial'
  | 'oneClickCall'
  | 'audioProfiles'
  | 'headsets'
  | 'camera'
  | 'localAddressbooksDriver'
  | 'localAddressbooksConfig'
  | 'presenceSettings'
  | 'presenceMisc'
  | 'androidIntegration'
  | 'applicationLang'
  | 'applicationAppearance'
  | 'applicationLayout'
  | 'applicationHotkeys'
  | 'applicationExtended'
  | 'applicationInstaller'
  | 'applicationReset'
  | 'applicationTimeline'
  | 'crmIntegrationOpenUrl'
  | 'osDND'
  | 'names'
  | 'notificationsUpload'
  | 'notificationsChat'
  | 'notificationsRingtone'
  | 'notificationsCustomRingtones'
  | 'notificationsVisual'
  | 'notificationsDevice'
  | 'activeCallsSettings'
  | 'conferenceSettings'
  | 'chatPrivacy'
  | 'chatMisc'
  | 'telephonyOptions'
  | 'androidPermissionOptions';

/** What decides which sections there are. */
export interface SettingsConditions {
  hasRight(right: UserRight): boolean;
  isEnabled: AccessCheckerService['isEnabled'];
  readonly desktop: boolean;
  /** In the app of a phone, which has its own ways to choose a headset, for instance. */
  readonly phone: boolean;
  readonly hasChatUser: boolean;
  /** Phones that the server sets up. */
  readonly hasDeskPhones: boolean;
  /** The user's own telephony, once it is known. */
  readonly telephony?: VoipSettingsInfoResponse;
}

/**
 * A group of settings with a heading, whose text has the key "settings.section." and the id. It appears on the page
 * as soon as it stands in `src/features/settings/app/chapters.ts`; a feature offers its own from its `contract/` folder.
 * The component is a few `setting` rows; `src/features/settings/shared/` has them ready.
 */
export interface SettingsSectionDescriptor {
  readonly id: SectionId;
  /** As in `() => import('./camera.component').then((file) => file.CameraComponent)`. */
  readonly load: () => Promise<Type<unknown>>;
  /** Shown at each of its settings. */
  readonly storageLocation?: SettingsStorageLocation;
  /** The topic of the handbook that explains it. */
  readonly help?: DocuPageId;
  readonly isAllowed?: (at: SettingsConditions) => boolean;
  /** Its first setting says the same, so that nobody needs to see the heading. */
  readonly isNamedByFirst?: boolean;
}
