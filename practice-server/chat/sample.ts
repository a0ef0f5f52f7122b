import {
  ChatMessageEmbedReaction,
  ChatMessageVote,
  ChatMessageVoteOption,
} from '#api/messages/chat-messages';
import { ChatRoomAdminInfo, ChatRoomInfo } from '#api/messages/chat-rooms';
import { ChatSendMarkRead, ChatSendMessageQueryContent } from '#api/messages/chat-sending';
import { PresencePresenceStatus } from '#api/messages/presence';
import { createPast } from '../company/past';
import { createPdf } from '../files/samples';
import { downloadUrl } from '../files/store';
import { partnerOf } from './archive';
import type { Chat } from './chat';
import { markRead, post } from './messages';
import { react } from './reactions';
import { type Extra, rooms, talk } from './sample-talk';
import type { ChatUser } from './users';

/** How people are at the start; whoever is not named is simply there. */
const statuses: Readonly<Record<string, Partial<PresencePresenceStatus>>> = {
  Jonas: { message: 'Bis 16 Uhr im Büro' },
  Katharina: { status: 'Away' },
  David: { message: 'Homeoffice' },
  Paul: { status: 'Dnd', message: 'Angebotskalkulation, bitte nicht stören' },
  Sofia: { online: false, message: 'Urlaub bis 12. Januar' },
  Emil: { status: 'Dnd', message: 'Lieber anrufen als schreiben' },
};

/** What came later is new to everybody. */
const readUntil = '10:45';

const roomRules = ChatRoomAdminInfo.of({
  logging: true,
  visibilityAccess: 'Members',
  joinAccess: 'Members',
  voiceAccess: 'Anyone',
  participantListAccess: 'Anyone',
  participantJidAccess: 'Internal',
  presenceAccess: 'Members',
  inviteAccess: 'Members',
  privateMessageAccess: 'Members',
  subjectChangeAccess: 'Anyone',
  historyAccess: 'Members',
});

/** Fills the chat with some days of the sample company. */
export function addSampleChat(chat: Chat, serverUrl: string): void {
  const past = createPast(chat.clock.now());
  const users = new Map([...chat.users.values()].map((user) => [user.name.split(' ')[0]!, user]));
  const find = (first: string): ChatUser => {
    const user = users.get(first);
    if (!user) throw new Error(`Nobody in the chat is called ${first}`);
    return user;
  };
  for (const [first, status] of Object.entries(statuses)) {
    chat.setStatus(find(first), PresencePresenceStatus.of({ online: true, ...status }));
  }
  for (const [name, { description, members, ...more }] of Object.entries(rooms)) {
    const [owner = '', ...others] = members.map((first) => find(first).jid);
    chat.rooms.create(owner, ChatRoomInfo.of({ name, description, adminInfo: roomRules, ...more }), others);
  }

  for (const [daysAgo, time, from, to, text, extra = {}] of talk) {
    const room = chat.rooms.findByName(to);
    const where = { groupChat: !!room, receiverUri: room?.jid ?? find(to).jid, date: past(daysAgo, time) };
    const { stableId } = post(chat, find(from), {
      ...where,
      text,
      vote: extra.poll && pollOf(extra.poll, find),
    });
    if (extra.file) post(chat, find(from), { ...where, text: upload(chat, serverUrl, extra.file) });
    for (const [reaction, firsts] of Object.entries(extra.reactions ?? {})) {
      const embedReactions = [ChatMessageEmbedReaction.of({ reaction })];
      const content = ChatSendMessageQueryContent.of({ replyToStableId: stableId, embedReactions });
      for (const first of firsts) react(chat, find(first), content);
    }
  }

  const date = past(0, readUntil);
  for (const user of chat.users.values()) {
    const {
      receivedMessages = [],
      sentMessages = [],
      roomMessages = [],
    } = chat.archive.readRecents(user.jid, {
      beforeDate: new Date(date),
    });
    for (const message of [...receivedMessages, ...sentMessages, ...roomMessages]) {
      const jid = partnerOf(message, user.jid);
      markRead(chat, user, ChatSendMarkRead.of({ jid, date, stableId: message.stableId }));
    }
  }
}

function pollOf(options: NonNullable<Extra['poll']>, find: (first: string) => ChatUser): ChatMessageVote {
  return ChatMessageVote.of({
    options: Object.entries(options).map(([text, voters]) =>
      ChatMessageVoteOption.of({
        text,
        voterJids: voters.map((first) => find(first).jid),
        voteCount: voters.length,
      }),
    ),
  });
}

/** Returns the link that the chat shows as a file. */
function upload({ files }: Chat, serverUrl: string, name: string): string {
  const slot = files.openSlot();
  slot.file = files.add({ name, mimeType: 'application/pdf', content: createPdf(name) });
  return `${downloadUrl(serverUrl, name)}?id=${slot.uploadId}&key=${slot.key}`;
}
