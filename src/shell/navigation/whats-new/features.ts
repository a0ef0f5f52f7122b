import type { UserRight } from '#api/messages/roles';
import { newGroupApp } from '#features/people/contract/apps';
import type { SectionId } from '#features/settings/contract/sections';
import type { FeatureFlag, ServerFeature } from '#ui/frame/contract/access-checker';
import type { AppType } from '#ui/frame/contract/layout';

export type WhatsNewFeature =
  | 'PresenceHandling'
  | 'AutomaticCallbackRequest'
  | 'CrmIntegrationOpenWebsite'
  | 'WindowDesign'
  | 'SimpleClient'
  | 'CustomRingtones'
  | 'ChatVotes'
  | 'ChatTodos'
  | 'Dummy';

/** What decides which features somebody has. */
export interface FeatureConditions {
  isEnabled(flag: FeatureFlag | ServerFeature): boolean;
  hasApp(name: string): boolean;
  readonly linuxDesktop: boolean;
  readonly mayLeaveSimpleUi: boolean;
  readonly development: boolean;
}

export interface FeatureInfo {
  readonly feature: WhatsNewFeature;
  readonly since: string;
  readonly iconCssClass: string;
  /** The part of the settings where it can be changed. */
  readonly settingsSection?: SectionId;
  /** What the text speaks of, to try it at once. */
  readonly opens?: { readonly type: AppType; readonly labelKey: string };
  /** Rows with more about it, whose texts have the feature's name and these behind it. */
  readonly details?: readonly { readonly name: string; readonly iconCssClass: string }[];
  /** Who looks after others reads one more sentence, under the name with "admin" behind it. */
  readonly adminRight?: UserRight;
  readonly when: (at: FeatureConditions) => boolean;
}

const settingsApp = 'UnifiedSettingsApp';

/** The newest first. Title and text of each stand in the translation files under its name. */
export const features: readonly FeatureInfo[] = [
  {
    feature: 'PresenceHandling',
    since: '2.4.45',
    iconCssClass: 'icon-persons',
    opens: { type: newGroupApp, labelKey: 'people.group.new' },
    when: (at) => at.hasApp('PresenceList'),
  },
  {
    feature: 'AutomaticCallbackRequest',
    since: '2.4.19',
    iconCssClass: 'icon-deskphone',
    details: [
      { name: 'call', iconCssClass: 'icon-phone-out' },
      { name: 'notification', iconCssClass: 'icon-bell' },
      { name: 'ask', iconCssClass: 'icon-clock' },
    ],
    when: (at) => at.isEnabled('CallWhenOnline'),
  },
  {
    feature: 'CrmIntegrationOpenWebsite',
    since: '2.4.19',
    iconCssClass: 'icon-globe',
    settingsSection: 'crmIntegrationOpenUrl',
    adminRight: 'WriteOwnCompanyUsers',
    when: (at) => at.hasApp(settingsApp),
  },
  {
    feature: 'WindowDesign',
    since: '2.3.139',
    iconCssClass: 'icon-palette',
    when: (at) => at.linuxDesktop,
  },
  {
    feature: 'SimpleClient',
    since: '2.3.104',
    iconCssClass: 'icon-layout',
    settingsSection: 'accountSettingsInner',
    when: (at) => at.mayLeaveSimpleUi && at.hasApp(settingsApp),
  },
  {
    feature: 'CustomRingtones',
    since: '2.3.104',
    iconCssClass: 'icon-sound',
    settingsSection: 'notificationsCustomRingtones',
    when: (at) => at.hasApp(settingsApp),
  },
  {
    feature: 'ChatVotes',
    since: '2.3.104',
    iconCssClass: 'icon-poll',
    when: (at) => at.isEnabled('chatVotes') && at.hasApp('InboxApp'),
  },
  {
    feature: 'ChatTodos',
    since: '2.3.104',
    iconCssClass: 'icon-task',
    when: (at) => at.isEnabled('chatTodoItems') && at.hasApp('InboxApp'),
  },
  {
    feature: 'Dummy',
    since: '2.3.100',
    iconCssClass: 'icon-star',
    when: (at) => at.development,
  },
];
