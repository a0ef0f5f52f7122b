interface PictureField {
  /** Of a text in the translation files. */
  readonly label: string;
  readonly kind: 'text' | 'area' | 'choice' | 'lookup' | 'switch' | 'button';
  /** The key of what stands in the field. */
  readonly value?: string;
  /** In place of a key. */
  readonly text?: string;
  readonly on?: boolean;
}

export interface FormPicture {
  readonly title?: string;
  readonly fields: readonly PictureField[];
}

const choice = (label: string, value: string): PictureField => ({ label, kind: 'choice', value });
const lookup = (label: string, value: string): PictureField => ({ label, kind: 'lookup', value });
const text = (label: string, value?: string, ready?: string): PictureField => ({
  label,
  kind: 'text',
  value,
  text: ready,
});
const flip = (label: string, on = false): PictureField => ({ label, kind: 'switch', on });

const access = (right: string, who: string) => choice(`people.room.${right}`, `ChatRoomAccess.${who}`);
const visibility = (name: string) =>
  choice(`settings.${name}Visibility`, 'settings.visibility.InternalBuddies');

const privacy = [
  choice('settings.chatBuddyListVisibilityType', 'settings.findable.OnlyBuddies'),
  ...['photo', 'realName', 'organization'].map(visibility),
];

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
    title: 'app.errorReport',
    fields: [
      { label: 'timeline.callProblem.reportPlaceholder', kind: 'area' },
      lookup('timeline.call.between', 'tour.person.name'),
      { label: 'timeline.callProblem.send', kind: 'button' },
    ],
  },
  'user-identification': {
    fields: [
      lookup('entity.Person', 'tour.person.name'),
      text('user.loginName', undefined, 'p.sommer'),
      lookup('user.rolesIds', 'navigation.access.user'),
      lookup('field.groupIds', 'documentation.sample.group'),
    ],
  },
  'user-general': {
    fields: [
      text('field.email', 'tour.person.jid'),
      choice('field.timezone', 'documentation.sample.timezone'),
      choice('settings.language', 'documentation.language'),
    ],
  },
  'user-telephony': {
    fields: [
      flip('settings.oneClick', true),
      flip('settings.knock'),
      flip('settings.voipForwardBackOnUnreachable'),
      flip('settings.voipForwardIgnoreRedirect'),
    ],
  },
  'user-chat': {
    fields: [
      text('people.nickname', 'tour.person.name'),
      lookup('field.voipDomainId', 'documentation.sample.domain'),
      choice('settings.chatStatus.idle', 'ChatStatus.Away'),
      choice('settings.chatStatus.longIdle', 'ChatStatus.Offline'),
      choice('settings.chatStatus.push', 'ChatStatus.Online'),
      choice('settings.chatBuddyListType', 'chatBuddyListType.OnlyBuddies'),
      choice('settings.routeBuddyListType', 'routeBuddyListType.OnlyBuddies'),
    ],
  },
  'user-chat-privacy': { fields: privacy },
  'chat-visibility': { fields: privacy },
  'callcenter-config': {
    fields: [
      lookup('app.callcenter.config.field.routeId', 'app.callcenter.config.item.Route'),
      flip('app.callcenter.config.field.initialTargetRoute', true),
      flip('app.callcenter.config.field.ringDurationForWholeCall'),
      text('app.callcenter.config.field.from', undefined, '08:00'),
      text('app.callcenter.config.field.to', undefined, '18:00'),
    ],
  },
  'callcenter-config-boxes': {
    fields: [
      choice('app.callcenter.config.field.box1', 'app.callcenter.config.route.box.Agents'),
      choice('app.callcenter.config.field.box2', 'app.callcenter.config.route.box.AcceptedCalls'),
      text('app.callcenter.config.field.waitTimeWarnThresholdMs', undefined, '0:30'),
      text('app.callcenter.config.field.waitTimeErrorThresholdMs', undefined, '1:00'),
      lookup('app.callcenter.config.field.superiorIds', 'tour.person.name'),
      flip('app.callcenter.config.field.showTeams', true),
      flip('app.callcenter.config.field.showActiveCalls', true),
    ],
  },
};
