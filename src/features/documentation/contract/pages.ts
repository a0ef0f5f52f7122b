/** The topics that screens refer to by name, as in `openDocumentation(layout, DocuPageId.ROOMS)`. */
export const DocuPageId = {
  ADDRESS_BOOKS: 'address-books',
  EXTERNAL_SETTINGS: 'app-external-settings',
  CALL_CONTROL: 'call-control',
  CONTACT_LIST: 'contact-list',
  FAQ: 'faq',
  INSTALLATION_MAC: 'installation-guide-mac',
  INSTALLATION_MAC_OLD: 'installation-guide-mac_old',
  INSTALLATION_WIN: 'installation-guide-win',
  INSTALLATION_WIN_NEW: 'installation-guide-win_new',
  AUDIO_DEVICES: 'integration-of-audio-devices',
  NOTIFICATIONS: 'notifications',
  PHONE_CONFERENCE: 'phone-conference',
  PRACTICAL: 'practical-examples',
  PRESENCE_LIST: 'presence-list',
  REPORT: 'problem-report',
  QUICK_START: 'quickbar',
  ROOMS: 'rooms',
  SETTINGS: 'settings',
  STATUS: 'status',
  TIMELINES: 'timelines',
  GENERAL_SETTINGS: 'general-settings',
  ADVANCED_SETTINGS: 'advanced-settings',
  PROFILE_SETTINGS: 'profile-settings',
} as const;

export type DocuPageId = (typeof DocuPageId)[keyof typeof DocuPageId];
