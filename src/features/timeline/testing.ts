import { CallParticipant } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import { ChatMessage, ChatMessageEmbed } from '#api/messages/chat-messages';
import type { EntryBundle, SourceState } from './contract/sources';
import { CallTimelineEntry } from './entries/call-entries';
import { ChatLinkTimelineEntry, ChatTimelineEntry } from './entries/chat-entries';

/** A minute of a quiet day, for tests. */
export const at = (minute: number, day = 5) => new Date(2026, 4, day, 9, minute).getTime();

export function message(
  stableId: string,
  date: number,
  fields: Partial<ChatMessage> = {},
): ChatTimelineEntry {
  const content = ChatMessage.of({
    stableId,
    date,
    text: stableId,
    sourceJid: 'jonas@orvane.example',
    targetJid: 'lena@orvane.example',
    ...fields,
  } as ChatMessage);
  return new ChatTimelineEntry(`#c${stableId}`, new Date(date), content);
}

/** A message that is nothing but a file, and the entry of that file. */
export function messageWithFile(stableId: string, date: number): [ChatTimelineEntry, ChatLinkTimelineEntry] {
  const file = { fileName: 'Plan.pdf', contentFragment: stableId, previewMimeType: 'application/pdf' };
  const sent = message(stableId, date, {
    chatMessageEmbeds: [ChatMessageEmbed.of({ ...file, chatMessageEmbedType: 'RemoteUrl' })],
  });
  const source = { associateMessage: sent.content, groupInfo: sent.groupInfo };
  const preview = { linkType: 'Pdf', trustedUrl: true, local: true } as const;
  return [sent, new ChatLinkTimelineEntry(`#d${stableId}i0`, sent.date, preview, source, 0)];
}

export function pastCall(id: number, startTime: number, fields: Partial<HistoryCall> = {}): HistoryCall {
  return HistoryCall.of({
    id,
    startTime,
    openTime: startTime + 5000,
    endTime: startTime + 65_000,
    sourceParticipant: CallParticipant.of({ externalNumber: '+49 231 55010', external: true }),
    targetParticipants: [CallParticipant.of({ internalNumber: '143', routeId: 603 })],
    ...fields,
  } as HistoryCall);
}

export const callEntry = (id: number, startTime: number, fields?: Partial<HistoryCall>) =>
  new CallTimelineEntry(`#v${id}`, new Date(startTime), pastCall(id, startTime, fields));

export const told = (bundles: readonly EntryBundle[], fields: Partial<SourceState> = {}): SourceState => ({
  loading: false,
  haveMore: false,
  waitingForFirstServerResponse: false,
  failed: false,
  bundles,
  ...fields,
});
