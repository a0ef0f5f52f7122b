import { DateHelper } from '#foundation/contract/dates';

export interface PictureField {
  /** Of a text in the translation files. */
  readonly label: string;
  readonly kind: 'text' | 'area' | 'choice' | 'lookup' | 'switch' | 'options' | 'button';
  /** Explains the field below it. */
  readonly hint?: string;
  /** The keys of what stands in the field; of options, these are all that there are. */
  readonly values?: readonly string[];
  /** In place of keys, or a part of their texts. */
  readonly text?: string;
  /** Of options, the one that is chosen. */
  readonly on?: boolean | number;
}

export interface FormPicture {
  readonly title?: string;
  readonly caption?: string;
  readonly fields: readonly PictureField[];
}

type More = Pick<PictureField, 'hint' | 'text'>;

const choice = (label: string, value: string, more?: More): PictureField => ({
  label,
  kind: 'choice',
  values: [value],
  ...more,
});
const lookup = (label: string, ...values: readonly string[]): PictureField => ({
  label,
  kind: 'lookup',
  values,
});
const text = (label: string, ready: string): PictureField => ({ label, kind: 'text', text: ready });
const known = (label: string, value: string): PictureField => ({ label, kind: 'text', values: [value] });
const area = (label: string, more?: More): PictureField => ({ label, kind: 'area', ...more });
const flip = (label: string, on = false, hint?: string): PictureField => ({
  label,
  kind: 'switch',
  on,
  hint,
});

const access = (right: string, who: string) => choice(`people.room.${right}`, `ChatRoomAccess.${who}`);
const visibility = (name: string) =>
  choice(`settings.${name}Visibility`, 'settings.visibility.InternalBuddies');

const privacy = [
  choice('settings.chatBuddyListVisibilityType', 'settings.findable.OnlyBuddies'),
  ...['photo', 'realName', 'organization'].map(visibility),
];

const send: PictureField = { label: 'sendErrorReport.sendReport', kind: 'button' };

const counted = [
  ...['Agents', 'CallStatus', 'TotalCalls', 'AcceptedCalls', 'MissedCalls', 'CancelledCalls', 'EndedCalls'],
  ...['ToExternal', 'AvgRingDuration', 'MaxRingDuration', 'AvgVoiceDuration', 'MaxVoiceDuration'],
].map((name) => `app.callcenter.config.route.box.${name}`);

/** Forms that the handbook shows, by the name that its pages write. */
export const formPictures: Readonly<Record<string, FormPicture>> = {
  'room-access': {
    title: 'people.room.rights',
    fields: [
      flip('people.room.logging', true),
      access('visibilityAccess', 'Internal'),
      access('joinAccess', 'Internal'),
      access('voiceAccess', 'Members'),
      access('participantListAccess', 'Members'),
      access('presenceAccess', 'Members'),
      access('historyAccess', 'Members'),
    ],
  },
  'room-invitations': {
    title: 'people.room.rights',
    fields: [
      access('inviteAccess', 'Members'),
      access('subjectChangeAccess', 'Moderators'),
      access('privateMessageAccess', 'Members'),
    ],
  },
  'error-report-form': {
    title: 'sendErrorReport.title',
    caption: 'sendErrorReport.caption',
    fields: [
      send,
      area('sendErrorReport.comment', { hint: 'sendErrorReport.mandatoryField' }),
      choice('sendErrorReport.reportCall', 'sendErrorReport.fromTo', {
        text: DateHelper.formatTime(new Date()),
      }),
      area('sendErrorReport.data', {
        text: '2022-12-15 12:57:04.323 [DEBUG] TqModule Initiate browser jabra driver',
      }),
      ...['apiStats', 'uiStats', 'debugInfo'].map((name) => text(`sendErrorReport.${name}`, '…')),
      send,
    ],
  },
  'access-rights-edit': {
    title: 'accessControl.who',
    fields: [
      flip('accessControlAccessRight.everyone'),
      lookup('accessControlAccessRight.userDetachedId', 'tour.person.name'),
      lookup('accessControlAccessRight.groupDetachedId'),
      flip('accessControlAccessRight.deny'),
      flip('accessControlAccessRight.rightRead', true),
      flip('accessControl.write', true),
      flip('accessControl.delete'),
    ],
  },
  'user-identification': {
    fields: [
      lookup('entity.Person', 'tour.person.name'),
      text('user.loginName', 'm.beispiel'),
      lookup('user.rolesIds', 'documentation.sample.role', 'documentation.sample.role.2'),
      lookup('user.groupsIds', 'documentation.sample.group'),
    ],
  },
  'user-general': {
    fields: [
      known('field.email', 'tour.person.jid'),
      choice('field.timezone', 'documentation.sample.timezone'),
      choice('settings.language', 'documentation.language'),
    ],
  },
  'user-telephony': {
    fields: [
      flip('settings.oneClick', true, 'settings.oneClick.hint'),
      flip('settings.knock', false, 'settings.knock.hint'),
      flip('settings.voipForwardBackOnUnreachable'),
      flip('settings.voipForwardIgnoreRedirect'),
    ],
  },
  'user-chat': {
    fields: [
      known('people.nickname', 'tour.person.name'),
      lookup('field.voipDomainId', 'documentation.sample.domain'),
      choice('presence.phone', 'ChatStatus.Away'),
      choice('presence.dnd', 'ChatStatus.Dnd'),
      choice('settings.chatStatus.push', 'ChatStatus.Online', { hint: 'settings.chatStatus.push.hint' }),
      choice('settings.chatBuddyListType', 'chatBuddyListType.OnlyBuddies'),
      choice('settings.routeBuddyListType', 'routeBuddyListType.OnlyBuddies'),
    ],
  },
  'user-chat-privacy': { fields: privacy },
  'chat-visibility': { fields: privacy },
  'callcenter-config': {
    fields: [
      lookup('app.callcenter.config.field.routeId', 'documentation.sample.group'),
      flip('app.callcenter.config.field.initialTargetRoute', true),
      flip('app.callcenter.config.field.ringDurationForWholeCall'),
      choice('app.callcenter.config.field.from', 'documentation.sample.today', { text: '08:00' }),
      choice('app.callcenter.config.field.to', 'documentation.sample.today', { text: '18:00' }),
    ],
  },
  'callcenter-config-boxes': {
    fields: [
      { label: 'app.callcenter.config.field.box1', kind: 'options', values: counted, on: 0 },
      { label: 'app.callcenter.config.field.box2', kind: 'options', values: counted, on: 3 },
      text('app.callcenter.config.field.waitTimeWarnThresholdMs', '0:30'),
      text('app.callcenter.config.field.waitTimeErrorThresholdMs', '1:00'),
      lookup('app.callcenter.config.field.superiorIds', 'tour.person.name'),
      flip('app.callcenter.config.field.showTeams', true),
      flip('app.callcenter.config.field.showActiveCalls', true),
    ],
  },
};
