import { InjectionToken } from '@angular/core';
import {
  addressbookUseSection,
  connectedAddressbooksSection,
} from '#features/addressbooks/contract/settings-sections';
import {
  audioDevicesSection,
  cameraSection,
  customRingTonesSection,
  ownSoundsSection,
  ringTonesSection,
  soundOutputsSection,
} from '#features/calls/contract/settings-sections';
import { DocuPageId } from '#features/documentation/contract/pages';
import { headsetsSection } from '#features/headsets/contract/settings-sections';
import { notificationSection } from '#features/notifications/contract/settings-sections';
import { PlatformInfo } from '#foundation/contract/client';
import type { ChapterId, SettingsSectionDescriptor } from '../contract/sections';
import { mayRework } from '../shared/may-rework';
import { hasLine, telephonySections } from '../telephony/sections';

export interface Chapter {
  readonly id: ChapterId;
  readonly iconCssClass: string;
  readonly subs: readonly SettingsSectionDescriptor[];
}

const userFields = () => import('../extended/user-fields.component').then((file) => file.UserFieldsComponent);

/** The settings from top to bottom. */
const chapters: readonly Chapter[] = [
  {
    id: 'accountSettings',
    iconCssClass: 'icon-person',
    subs: [
      {
        id: 'accountSettingsInner',
        storageLocation: 'User',
        load: () => import('../account/my-account.component').then((file) => file.MyAccountComponent),
      },
    ],
  },
  {
    id: 'profile',
    iconCssClass: 'icon-profile',
    subs: [
      {
        id: 'profileInner',
        storageLocation: 'Profile',
        help: DocuPageId.PROFILE_SETTINGS,
        isAllowed: ({ telephony }) => !!telephony?.profiles?.length,
        load: () => import('../profile/profile-editor.component').then((file) => file.ProfileEditorComponent),
      },
    ],
  },
  {
    id: 'status',
    iconCssClass: 'icon-clock',
    subs: [
      {
        id: 'phoneStatus',
        storageLocation: 'Profile',
        isAllowed: hasLine,
        load: () =>
          import('../shared/manage-phone-status.component').then((file) => file.ManagePhoneStatusComponent),
      },
      {
        id: 'chatStatus',
        storageLocation: 'Profile',
        help: DocuPageId.STATUS,
        isAllowed: (at) => at.hasChatUser && at.hasRight('XmppSend'),
        load: () =>
          import('../status/chat-status.component').then((file) => file.ChatStatusSettingsComponent),
      },
      {
        id: 'reworking',
        storageLocation: 'Server',
        isAllowed: (at) => hasLine(at) && mayRework(at) && !!at.telephony?.teamInfos?.length,
        load: () => import('../status/busy-reworking.component').then((file) => file.BusyReworkingComponent),
      },
    ],
  },
  {
    id: 'telephony',
    iconCssClass: 'icon-phone',
    subs: telephonySections,
  },
  {
    id: 'audioVideoDevices',
    iconCssClass: 'icon-headset',
    subs: [audioDevicesSection, headsetsSection, cameraSection],
  },
  {
    id: 'localAddressbooks',
    iconCssClass: 'icon-book',
    subs: [connectedAddressbooksSection, addressbookUseSection],
  },
  {
    id: 'presence',
    iconCssClass: 'icon-persons',
    subs: [
      {
        id: 'presenceSettings',
        storageLocation: 'Server',
        help: DocuPageId.PRESENCE_LIST,
        load: () =>
          import('../presence/manage-presence-settings.component').then(
            (file) => file.ManagePresenceSettingsComponent,
          ),
      },
      { id: 'presenceMisc', storageLocation: 'User', load: userFields },
      {
        id: 'names',
        storageLocation: 'User',
        load: () => import('../presence/names.component').then((file) => file.NamesComponent),
      },
    ],
  },
  {
    id: 'application',
    iconCssClass: 'icon-palette',
    subs: [
      {
        id: 'applicationLang',
        isNamedByFirst: true,
        storageLocation: 'Local',
        load: () =>
          import('../application/language-settings.component').then((file) => file.LanguageSettingsComponent),
      },
      {
        id: 'applicationAppearance',
        storageLocation: 'Local',
        load: () => import('../application/appearance.component').then((file) => file.AppearanceComponent),
      },
      {
        id: 'applicationLayout',
        storageLocation: 'Server',
        load: () =>
          import('../application/layout-settings.component').then((file) => file.LayoutSettingsComponent),
      },
      {
        id: 'androidIntegration',
        storageLocation: 'Local',
        isAllowed: ({ phone }) => phone && PlatformInfo.isAndroid(),
        load: () =>
          import('../phone/android-integration.component').then((file) => file.AndroidIntegrationComponent),
      },
      {
        id: 'androidPermissionOptions',
        isAllowed: ({ desktop, phone }) => (desktop ? PlatformInfo.isMac() : !phone),
        load: () =>
          import('../permissions/permissions-configuration.component').then(
            (file) => file.PermissionsConfigurationComponent,
          ),
      },
      {
        id: 'applicationHotkeys',
        storageLocation: 'Local',
        isAllowed: ({ phone }) => !phone,
        load: () =>
          import('../hotkeys/hotkey-settings.component').then((file) => file.HotkeySettingsComponent),
      },
      {
        id: 'activeCallsSettings',
        storageLocation: 'Local',
        load: () =>
          import('../application/call-screen-settings.component').then(
            (file) => file.CallScreenSettingsComponent,
          ),
      },
      {
        id: 'applicationExtended',
        storageLocation: 'Local',
        help: DocuPageId.EXTERNAL_SETTINGS,
        isAllowed: (at) => at.desktop,
        load: () =>
          import('../application/application-settings.component').then(
            (file) => file.ApplicationSettingsComponent,
          ),
      },
      {
        id: 'applicationInstaller',
        isAllowed: ({ desktop, phone }) => !desktop && !phone && !PlatformInfo.isMobile(),
        load: () => import('../application/installer.component').then((file) => file.InstallerComponent),
      },
      {
        id: 'applicationTimeline',
        storageLocation: 'Server',
        load: () =>
          import('../application/timeline-settings.component').then((file) => file.TimelineSettingsComponent),
      },
      {
        id: 'applicationReset',
        storageLocation: 'Local',
        load: () => import('../application/reset.component').then((file) => file.ResetSettingsComponent),
      },
    ],
  },
  {
    id: 'crmIntegration',
    iconCssClass: 'icon-link',
    subs: [
      {
        id: 'crmIntegrationOpenUrl',
        storageLocation: 'Server',
        isAllowed: hasLine,
        load: () => import('../crm/open-url-on-call.component').then((file) => file.OpenUrlOnCallComponent),
      },
    ],
  },
  {
    id: 'notifications',
    iconCssClass: 'icon-bell',
    subs: [
      notificationSection,
      ringTonesSection,
      soundOutputsSection,
      customRingTonesSection,
      ownSoundsSection,
      {
        id: 'osDND',
        storageLocation: 'Local',
        isAllowed: (at) => at.desktop,
        load: () => import('../application/os-dnd.component').then((file) => file.OsDndComponent),
      },
    ],
  },
  {
    id: 'extended',
    iconCssClass: 'icon-settings',
    subs: [
      { id: 'telephonyOptions', storageLocation: 'User', isAllowed: hasLine, load: userFields },
      { id: 'chatPrivacy', storageLocation: 'User', isAllowed: (at) => at.hasChatUser, load: userFields },
      {
        id: 'chatMisc',
        storageLocation: 'User',
        isAllowed: (at) => at.hasChatUser,
        load: () => import('../extended/chat-misc.component').then((file) => file.ChatMiscSettingsComponent),
      },
    ],
  },
];

export const SETTINGS_CHAPTERS = new InjectionToken('SETTINGS_CHAPTERS', { factory: () => chapters });
