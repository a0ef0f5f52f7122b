import type { FeatureFlag } from '../../contract/access-checker';

export type WhatsNewFeature =
  'PresenceHandling' | 'WindowDesign' | 'SimpleClient' | 'CustomRingtones' | 'ChatVotes' | 'ChatTodos';

/** What decides which features somebody has. */
export interface FeatureConditions {
  isEnabled(flag: FeatureFlag): boolean;
  hasApp(name: string): boolean;
  readonly linuxDesktop: boolean;
  readonly mayLeaveSimpleUi: boolean;
}

export interface FeatureInfo {
  readonly feature: WhatsNewFeature;
  readonly since: string;
  readonly iconCssClass: string;
  /** The part of the settings where it can be changed. */
  readonly settingsSection?: string;
  readonly when: (at: FeatureConditions) => boolean;
}

const settingsApp = 'UnifiedSettingsApp';

/** The newest first. Title and text of each stand in the translation files under its name. */
export const features: readonly FeatureInfo[] = [
  {
    feature: 'PresenceHandling',
    since: '2.4.45',
    iconCssClass: 'icon-persons',
    when: (at) => at.hasApp('PresenceList'),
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
    settingsSection: 'general',
    when: (at) => at.mayLeaveSimpleUi && at.hasApp(settingsApp),
  },
  {
    feature: 'CustomRingtones',
    since: '2.3.104',
    iconCssClass: 'icon-sound',
    settingsSection: 'ringtones',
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
];
