import { InjectionToken } from '@angular/core';
import { PlatformInfo } from '../../../foundation/contract/client';
import {
  addressbookUseSection,
  connectedAddressbooksSection,
} from '../../addressbooks/contract/settings-sections';
import {
  audioDevicesSection,
  cameraSection,
  customRingTonesSection,
  ownSoundsSection,
  ringTonesSection,
  soundOutputsSection,
} from '../../calls/contract/settings-sections';
import { DocuPageId } from '../../documentation/contract/pages';
import { headsetsSection } from '../../headsets/contract/settings-sections';
import { notificationSection } from '../../notifications/contract/settings-sections';
import { layoutSection } from '../../shell/contract/settings-sections';
import type { ChapterId, SettingsSection } from '../contract/sections';
import { mayRework } from '../shared/may-rework';
import { hasLine, telephonySections } from '../telephony/sections';

export interface Chapter {
  readonly id: ChapterId;
  readonly iconCssClass: string;
  readonly sections: readonly SettingsSection[];
}

const userFields = () => import('../extended/user-fields.component').then((file) => file.UserFieldsComponent);

/** The settings from top to bottom. */
const chapters: readonly Chapter[] = [
  {
    id: 'accountSettings',
    iconCssClass: 'icon-person',
    sections: [
      {
        id: 'accountSettingsInner',
        storage: 'User',
        load: () => import('../account/account.component').then((file) => file.AccountComponent),
      },
    ],
  },
  {
    id: 'profile',
    iconCssClass: 'icon-profile',
    sections: [
      {
        id: 'profileInner',
        storage: 'Profile',
        help: DocuPageId.PROFILE_SETTINGS,
        when: ({ telephony }) => !!telephony?.profiles?.length,
        load: () => import('../profile/profile.component').then((file) => file.ProfileComponent),
      },
    ],
  },
  {
    id: 'status',
    iconCssClass: 'icon-clock',
    sections: [
      {
        id: 'phoneStatus',
        storage: 'Profile',
        when: hasLine,
        load: () => import('../status/phone-status.component').then((file) => file.PhoneStatusComponent),
      },
      {
        id: 'chatStatus',
        storage: 'Profile',
        help: DocuPageId.STATUS,
        when: (at) => at.hasChatUser,
        load: () => import('../status/chat-status.component').then((file) => file.ChatStatusComponent),
      },
      {
        id: 'reworking',
        storage: 'Server',
        when: (at) => hasLine(at) && mayRework(at) && !!at.telephony?.teamInfos?.length,
        load: () => import('../status/reworking.component').then((file) => file.ReworkingComponent),
      },
    ],
  },
  {
    id: 'telephony',
    iconCssClass: 'icon-phone',
    sections: telephonySections,
  },
  {
    id: 'audioVideoDevices',
    iconCssClass: 'icon-headset',
    sections: [audioDevicesSection, headsetsSection, cameraSection],
  },
  {
    id: 'localAddressbooks',
    iconCssClass: 'icon-book',
    sections: [connectedAddressbooksSection, addressbookUseSection],
  },
  {
    id: 'presence',
    iconCssClass: 'icon-persons',
    sections: [
      {
        id: 'presenceSettings',
        storage: 'Server',
        help: DocuPageId.PRESENCE_LIST,
        load: () =>
          import('../presence/presence-lists.component').then((file) => file.PresenceListsComponent),
      },
      { id: 'presenceMisc', storage: 'User', load: userFields },
      {
        id: 'names',
        storage: 'User',
        load: () => import('../presence/names.component').then((file) => file.NamesComponent),
      },
    ],
  },
  {
    id: 'application',
    iconCssClass: 'icon-palette',
    sections: [
      {
        id: 'applicationLang',
        storage: 'Local',
        load: () =>
          import('../application/language-settings.component').then((file) => file.LanguageSettingsComponent),
      },
      {
        id: 'applicationAppearance',
        storage: 'Local',
        load: () => import('../application/appearance.component').then((file) => file.AppearanceComponent),
      },
      layoutSection,
      {
        id: 'androidIntegration',
        storage: 'Local',
        when: ({ phone }) => phone && PlatformInfo.isAndroid(),
        load: () =>
          import('../phone/call-integration.component').then((file) => file.CallIntegrationComponent),
      },
      {
        id: 'androidPermissionOptions',
        when: ({ desktop, phone }) => (desktop ? PlatformInfo.isMac() : !phone),
        load: () =>
          import('../permissions/permissions-configuration.component').then(
            (file) => file.PermissionsConfigurationComponent,
          ),
      },
      {
        id: 'applicationHotkeys',
        storage: 'Local',
        when: ({ phone }) => !phone,
        load: () => import('../hotkeys/hotkeys.component').then((file) => file.HotkeysComponent),
      },
      {
        id: 'activeCallsSettings',
        storage: 'Local',
        load: () =>
          import('../application/call-screen-settings.component').then(
            (file) => file.CallScreenSettingsComponent,
          ),
      },
      {
        id: 'applicationExtended',
        storage: 'Local',
        help: DocuPageId.EXTERNAL_SETTINGS,
        when: (at) => at.desktop,
        load: () =>
          import('../application/desktop-settings.component').then((file) => file.DesktopSettingsComponent),
      },
      {
        id: 'applicationInstaller',
        when: ({ desktop, phone }) => !desktop && !phone && !PlatformInfo.isMobile(),
        load: () => import('../application/installer.component').then((file) => file.InstallerComponent),
      },
      {
        id: 'applicationTimeline',
        storage: 'Server',
        load: () =>
          import('../application/timeline-settings.component').then((file) => file.TimelineSettingsComponent),
      },
      {
        id: 'applicationReset',
        storage: 'Local',
        load: () => import('../application/reset.component').then((file) => file.ResetSettingsComponent),
      },
    ],
  },
  {
    id: 'crmIntegration',
    iconCssClass: 'icon-link',
    sections: [
      {
        id: 'crmIntegrationOpenUrl',
        storage: 'Server',
        when: hasLine,
        load: () => import('../crm/open-url.component').then((file) => file.OpenUrlComponent),
      },
    ],
  },
  {
    id: 'notifications',
    iconCssClass: 'icon-bell',
    sections: [
      notificationSection,
      ringTonesSection,
      soundOutputsSection,
      customRingTonesSection,
      ownSoundsSection,
      {
        id: 'osDND',
        storage: 'Local',
        when: (at) => at.desktop,
        load: () => import('../application/os-dnd.component').then((file) => file.OsDndComponent),
      },
    ],
  },
  {
    id: 'extended',
    iconCssClass: 'icon-settings',
    sections: [
      { id: 'telephonyOptions', storage: 'User', when: hasLine, load: userFields },
      { id: 'chatPrivacy', storage: 'User', when: (at) => at.hasChatUser, load: userFields },
      {
        id: 'chatMisc',
        storage: 'User',
        when: (at) => at.hasChatUser,
        load: () => import('../extended/chat-misc.component').then((file) => file.ChatMiscComponent),
      },
    ],
  },
];

export const SETTINGS_CHAPTERS = new InjectionToken('SETTINGS_CHAPTERS', { factory: () => chapters });
