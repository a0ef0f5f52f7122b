import {
  ChatRoomMessageTimelineEntry,
  type ChatRoomMessageType,
  IncomingChatInviteTimelineEntry,
} from '#features/timeline/contract/entries';
import type { EntryBundle } from '#features/timeline/contract/sources';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import type { IncomingInvite } from '../contract/chat';
import type {
  ChatRoomOccupant,
  ChatRoomParticipant,
  ChatRoomPresence,
  RoomMemberList,
} from '../contract/rooms';

/** Whoever was there before is reported just after the user has entered. */
const arrivalMsecs = 2000;

/** Who came and went while the user was in the room. */
export function comingAndGoing(
  room: ChatRoomPresence | undefined,
  members: RoomMemberList | undefined,
): EntryBundle[] {
  if (!room?.joined || !room.joinTimestamp || !members) return [];
  const since = room.joinTimestamp + arrivalMsecs;
  const { joinedUserPresences: present, removedUsers: gone } = members;
  const came = [...gone, ...present].filter(({ enterTimestamp }) => enterTimestamp > since);
  return [
    ...came.map((member) => [getTimelineEntryJoined(member)]),
    ...gone.map((member) => [getTimelineEntryLeft(member)]),
  ];
}

const jidOf = ({ originalUserJid, roomJid, nick }: ChatRoomOccupant | ChatRoomParticipant) =>
  originalUserJid || `${roomJid}/${nick}`;

function getTimelineEntryJoined(
  member: ChatRoomOccupant | ChatRoomParticipant,
): ChatRoomMessageTimelineEntry {
  const { enterTimestamp, roomJid, nick } = member;
  return new ChatRoomMessageTimelineEntry(`#c${enterTimestamp}`, new Date(enterTimestamp), {
    roomJid,
    chatRoomMessageType: 'Joined',
    jid: jidOf(member),
    displayName: shownName(nick),
  });
}

function getTimelineEntryLeft(member: ChatRoomParticipant): ChatRoomMessageTimelineEntry {
  const { leaveTimestamp, roomJid, nick, removedByJid, removedByOriginalJid, reasonMsg } = member;
  const chatRoomMessageType: ChatRoomMessageType = member.reason ?? 'Left';
  return new ChatRoomMessageTimelineEntry(`#c${leaveTimestamp}`, new Date(leaveTimestamp), {
    roomJid,
    chatRoomMessageType,
    reasonMsg: shownName(reasonMsg) || undefined,
    subject: shownName(reasonMsg) || undefined,
    jid: jidOf(member),
    displayName: shownName(nick),
    removedByJid: removedByOriginalJid || removedByJid,
    removedByDisplayName: shownName(JidHelper.getRessource(removedByJid)) || undefined,
  });
}

export const getIncomingInviteTimelineEntry = (
  jid: string,
  { date, contactListItem }: IncomingInvite,
): EntryBundle => [new IncomingChatInviteTimelineEntry(`#ci-${jid}`, date, contactListItem)];
