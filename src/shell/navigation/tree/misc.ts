import type { Conditions, PlannedEntry } from './planned-entry';

const canCommunicate = (at: Conditions) => at.hasChatUser || at.hasCallDevice;

/** What everybody uses stands in no group. */
export const misc: readonly PlannedEntry[] = [
  {
    id: 'app.standalonePresenceComponent',
    translationKey: 'app.presence.standalone',
    iconCssClass: 'icon-persons',
    opens: 'PresenceList',
    right: 'AccessVoipFrontend',
    when: canCommunicate,
    singletonEntry: true,
  },
  {
    id: 'app.standalonePresenceComponent.window',
    translationKey: 'window.presence.long',
    iconCssClass: 'icon-link',
    opens: 'PresenceAppComponent',
    right: 'AccessVoipFrontend',
    when: (at) => at.desktop && canCommunicate(at),
    click: (at) => at.showPresenceWindow(),
  },
  {
    id: 'app.startNewChat',
    iconCssClass: 'icon-chat',
    opens: 'StartNewChat',
    right: 'XmppSend',
    when: (at) => at.hasChatUser,
    singletonEntry: true,
  },
  {
    id: 'app.callCenterDashboard',
    iconCssClass: 'icon-gauge',
    opens: 'CallCenterDashboard',
    when: (at) => at.hasDashboard,
    singletonEntry: true,
  },
  {
    id: 'app.unifiedSettings',
    translationKey: 'app.myAccount',
    iconCssClass: 'icon-settings',
    opens: 'UnifiedSettingsApp',
    singletonEntry: true,
  },
];
