import type { PushRegistrationQueryContent } from '#api/messages/call-signals';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, event, oneWay } from '#foundation/contract/messaging';
import { oneOf, optional, record, text } from './records';

/** Under these names the push service of the phone's maker reaches this installation. */
export interface PushTokens {
  readonly deviceToken?: string;
  readonly voipToken?: string;
  /** The id of the installed app, which tells the edition. */
  readonly topicDomain?: string;
}

export interface ChatAction {
  readonly fromJid?: string;
  readonly replyText?: string;
  readonly groupChat: boolean;
}

export interface MfaAction {
  readonly insecureUuid?: string;
  readonly response: 'Accept' | 'Decline';
}

/** Notifications that reach the phone while the page sleeps, and what the user did with them. */
export abstract class PushBridge {
  abstract readonly pushRegistrationStatus: IDataEvent<PushTokens>;
  /** Only the Android shell registers by itself. */
  abstract register(registration: PushRegistrationQueryContent): Promise<void>;

  abstract readonly pushNotificationActionChatMessage: IEvent<ChatAction>;
  abstract readonly pushNotificationActionMfa: IEvent<MfaAction>;
  /** With the id of the call, if it is known. */
  abstract readonly pushNotificationActionMissedCall: IEvent<string | undefined>;
  /** Takes away what the user has seen to elsewhere. */
  abstract dismissNotifications(about: { readonly jid: string } | { readonly insecureUuid: string }): void;
}

export const pushBridgeDescription = describeService(PushBridge, 'pushBridge', {
  pushRegistrationStatus: dataEvent({
    result: record<PushTokens>({
      deviceToken: optional(text),
      voipToken: optional(text),
      topicDomain: optional(text),
    }),
  }),
  register: call({ args: [(message) => message] }),
  pushNotificationActionChatMessage: event({
    result: record<ChatAction>({
      fromJid: optional(text),
      replyText: optional(text),
      groupChat: (value) => value === true,
    }),
  }),
  pushNotificationActionMfa: event({
    result: record<MfaAction>({ insecureUuid: optional(text), response: oneOf('Accept', 'Decline') }),
  }),
  pushNotificationActionMissedCall: event({ result: optional(text) }),
  dismissNotifications: oneWay(),
});

/** Every line of the page's log, which the shell keeps with its own. */
abstract class LogBridge {
  abstract log(level: string, line: string): void;
}

export const logBridgeDescription = describeService(LogBridge, 'logBridge', { log: oneWay() });
