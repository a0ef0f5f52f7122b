import type { VoipDomainDetails } from '#api/messages/voip-domains';

/** How long something is kept: by the domain, by the whole server, and whether the server deletes it at all. */
const kinds = {
  retainCallRecordingDays: ['globalRetainCallRecordingDays', 'callRecordingCleanerEnabled'],
  retainVoiceBoxMessageDays: ['globalRetainVoiceBoxMessageDays', 'voiceBoxMessageCleanerEnabled'],
  retainFaxMessageDays: ['globalRetainFaxMessageDays', 'faxMessageCleanerEnabled'],
  retainVoipCallDays: ['globalRetainVoipCallDays', 'voipCallCleanerEnabled'],
  retainChatMessageDays: ['globalRetainChatMessageDays', 'chatMessageCleanerEnabled'],
} as const;

export type RetentionField = keyof typeof kinds;
export const retentionFields = Object.keys(kinds) as readonly RetentionField[];

export interface Retention {
  /** Nothing when the server deletes none of it. */
  readonly days?: number;
  /** Of the whole server; nothing where it has no limit. */
  readonly serverDays?: number;
  readonly deletes: boolean;
  /** The domain wants to keep more than the server does. */
  readonly isTooLong: boolean;
}

/** A domain can only shorten the server's time, except for the records of calls, where its own counts. */
export function retentionOf(field: RetentionField, details: VoipDomainDetails, entered = 0): Retention {
  const [global, cleaner] = kinds[field];
  const deletes = details[cleaner];
  const serverDays = details[global] > 0 ? details[global] : undefined;
  const own = entered > 0 ? entered : undefined;
  const overrules = field === 'retainVoipCallDays';
  const days = overrules || !own || !serverDays ? (own ?? serverDays) : Math.min(own, serverDays);
  return {
    days: deletes ? days : undefined,
    serverDays,
    deletes,
    isTooLong: !overrules && !!own && !!serverDays && own > serverDays,
  };
}
