import type { Example } from './example';

const calls = () => import('./calls.component');
const feedback = () => import('./feedback.component');
const people = () => import('./people.component');
const pictures = () => import('./pictures.component');
const settings = () => import('./settings.component');
const history = () => import('./history.component');
const form: Example = {
  load: () => import('./form-picture.component').then((file) => file.FormPictureComponent),
};

const sampleList: Example = {
  load: () => import('./sample-list.component').then((file) => file.SampleListComponent),
  live: true,
};

/** All that pages of the handbook can show live, by the name that they write in braces. */
export const examples: Readonly<Record<string, Example>> = {
  call: { load: () => calls().then((file) => file.CallExampleComponent) },
  calls: { load: () => calls().then((file) => file.TwoCallsExampleComponent) },
  conference: { load: () => calls().then((file) => file.ConferenceExampleComponent) },
  'conference-call': { load: () => calls().then((file) => file.CallExampleComponent) },

  'feedback-display': { load: () => feedback().then((file) => file.FeedbackExampleComponent) },
  notification: { load: () => feedback().then((file) => file.NotificationExampleComponent) },

  'chat-reply': { load: () => history().then((file) => file.ChatReplyDummyComponent) },
  'call-history': { load: () => history().then((file) => file.CallHistoryDummyComponent) },

  'presence-signs': { load: () => people().then((file) => file.PresenceSignsComponent) },
  'presence-invitation': { load: () => people().then((file) => file.InvitationExampleComponent) },
  'presence-menu': { load: () => people().then((file) => file.PresenceMenuExampleComponent) },
  'person-with-call': { load: () => people().then((file) => file.PersonWithCallComponent) },
  'dial-card': { load: () => people().then((file) => file.DialCardExampleComponent) },
  'dial-number': { load: () => people().then((file) => file.DialCardExampleComponent) },
  'own-status': { load: () => people().then((file) => file.OwnStatusExampleComponent) },

  key: { load: () => pictures().then((file) => file.KeyExampleComponent), inline: true },
  reactions: { load: () => pictures().then((file) => file.ReactionsPictureComponent) },
  'mfa-device': { load: () => pictures().then((file) => file.MfaDeviceComponent) },
  'table-sort': { load: () => pictures().then((file) => file.TableSortComponent), live: true },
  'access-rights': { load: () => pictures().then((file) => file.AccessRightsComponent) },
  'error-indicator': {
    load: () => pictures().then((file) => file.ErrorIndicatorExampleComponent),
    inline: true,
  },
  glossary: { load: () => pictures().then((file) => file.GlossaryComponent), live: true },

  hotkeys: {
    load: () => import('./hotkeys.component').then((file) => file.HotkeysExampleComponent),
    live: true,
  },
  'setting-call-window': {
    load: () => settings().then((file) => file.CallWindowSettingComponent),
    live: true,
  },
  'setting-autostart': { load: () => settings().then((file) => file.AutostartExampleComponent), live: true },
  'setting-notifications': {
    load: () => settings().then((file) => file.NotificationSettingComponent),
    live: true,
  },
  'profile-settings': {
    load: () => settings().then((file) => file.OpenProfileComponent),
    live: true,
    inline: true,
  },
  navigation: {
    load: () => settings().then((file) => file.OpenNavigationComponent),
    live: true,
    inline: true,
  },
  'older-mac': { load: () => settings().then((file) => file.OlderMacComponent), live: true },
  'ms-teams': {
    load: () => import('./ms-teams.component').then((file) => file.MsTeamsComponent),
    live: true,
  },

  login: { load: () => import('./login.component').then((file) => file.LoginExampleComponent) },
  mfa: { load: () => import('./mfa.component').then((file) => file.MfaExampleComponent) },
  'dial-plans': sampleList,
  'dial-plan-entries': sampleList,
  users: sampleList,
  'local-addressbooks': {
    load: () => import('./local-addressbooks.component').then((file) => file.LocalAddressbookDummyComponent),
  },

  'access-rights-edit': form,
  'room-access': form,
  'room-invitations': form,
  'error-report-form': form,
  'user-identification': form,
  'user-general': form,
  'user-telephony': form,
  'user-chat': form,
  'user-chat-privacy': form,
  'chat-visibility': form,
  dashboard: { load: () => import('./dashboard.component').then((file) => file.DashboardExampleComponent) },
  'callcenter-config': form,
  'callcenter-config-boxes': form,
};
