import { describe, expect, it } from 'vitest';
import { ChatRoomInfo, ChatRoomRemovedFromRoom } from '#api/messages/chat-rooms';
import {
  type ChatRoomAffiliation,
  type ChatRoomRole,
  PresencePresenceStatus,
  RoomMemberPresenceUpdate,
} from '#api/messages/presence';
import { SimulatedClock } from '#api/transport/testing';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { RoomServiceImpl } from './room-service';

const me = 'anna@x.example';
const nord = 'nord@rooms.x.example';
const sued = 'sued@rooms.x.example';

function setUp() {
  const clock = new SimulatedClock();
  const events = {
    onSubscribed: new DataEventDispatcher(true),
    onChatRooms: new DataEventDispatcher<ReadonlyMap<string, ChatRoomInfo>>(),
    onRecentMessages: new DataEventDispatcher(),
    onChatRoomUserConfig: new DataEventDispatcher(),
    onRoomMemberPresenceUpdate: new EventDispatcher<readonly RoomMemberPresenceUpdate[]>(),
    onChatRoomRemovedFromRoom: new EventDispatcher<ChatRoomRemovedFromRoom>(),
    onChatRoomAffiliationRoleChange: new EventDispatcher(),
    onUnreadMessagesChange: new EventDispatcher<string>(),
  };
  const requested: string[] = [];
  const user = new DataEventDispatcher({ userChatId: me });
  const rooms = new RoomServiceImpl({
    clock,
    chat: {
      ...events,
      getNumberOfUnreadMessages: async () => 2,
      requestRoomRecents: (jids: string[]) => void requested.push(...jids),
    } as never,
    login: { user },
    store: {
      dataEvent: ({ defaultValue }) =>
        Object.assign(new DataEventDispatcher(defaultValue), { destroy: () => {} }) as never,
    },
  });
  const info = (jId: string, name: string, group: string) =>
    ChatRoomInfo.of({ jId, name, categories: [group] });
  events.onChatRooms.trigger(
    new Map([
      [nord, info(nord, 'Projekt Nordlicht', 'Projekte')],
      [sued, info(sued, 'Kantine', 'Haus')],
    ]),
  );
  const enter = (
    nick: string,
    originalChatId: string,
    role: ChatRoomRole,
    affiliation: ChatRoomAffiliation,
  ) =>
    events.onRoomMemberPresenceUpdate.trigger([
      RoomMemberPresenceUpdate.of({
        roomChatId: nord,
        nick,
        originalChatId,
        role,
        affiliation,
        status: PresencePresenceStatus.of({ online: true }),
      }),
    ]);
  return { clock, rooms, events, enter, requested, user };
}

describe('a room', () => {
  it.each<[ChatRoomRole, ChatRoomAffiliation, boolean]>([
    ['Participant', 'None', true],
    ['Visitor', 'Owner', true],
    ['Visitor', 'Member', false],
  ])('can be written in by a %s who is %s: %s', async (role, affiliation, expected) => {
    const { clock, rooms, enter } = setUp();
    enter('Anna', me, role, affiliation);
    await clock.pass(5);
    expect(rooms.getChatRoomPresenceCached(nord)).toMatchObject({
      joined: true,
      sendMessageAccess: expected,
      numberOfNotifications: 2,
    });
  });

  it('tells of several changes once, and asks for its messages when the user enters', async () => {
    const { clock, rooms, enter, events, requested } = setUp();
    await clock.pass(5);
    const told: number[] = [];
    rooms.onRoomPresenceChanged.on(({ onlineUsersCount }) => told.push(onlineUsersCount));
    enter('Anna', me, 'Participant', 'Member');
    enter('Jonas', 'jonas@x.example', 'Participant', 'Member');
    await clock.pass(5);
    expect([told, requested]).toEqual([[2], [nord]]);

    const removedOriginalJid = 'jonas@x.example';
    const removal = {
      chatRoomJid: nord,
      removedJid: `${nord}/Jonas`,
      removedOriginalJid,
      reason: 'Kicked',
    } as const;
    events.onChatRoomRemovedFromRoom.trigger(ChatRoomRemovedFromRoom.of(removal));
    await clock.pass(5);
    expect(rooms.getChatRoomMemberListCached(nord)).toMatchObject({
      joinedUserPresences: [{ nick: 'Anna' }],
      removedUsers: [{ nick: 'Jonas', reason: 'Kicked' }],
    });
  });

  it('lets go of those who have left it during a lost connection', async () => {
    const { rooms, enter, events } = setUp();
    enter('Jonas', 'jonas@x.example', 'Participant', 'Member');
    enter('Anna', me, 'Participant', 'Member');
    events.onSubscribed.trigger(false);
    events.onSubscribed.trigger(true);
    enter('Anna', me, 'Participant', 'Member');
    enter('Lena', 'lena@x.example', 'Participant', 'Member');
    const { joinedUserPresences } = rooms.getChatRoomMemberListCached(nord)!;
    expect(joinedUserPresences.map(({ nick }) => nick)).toEqual(['Anna', 'Lena']);
  });

  it('tells those who look at it that the user has left, also when it is gone at the same time', async () => {
    const { clock, rooms, enter, events } = setUp();
    enter('Anna', me, 'Participant', 'Member');
    await clock.pass(5);
    const told: boolean[] = [];
    rooms.observeChatRoomPresence(0, nord).subscribe(({ joined }) => told.push(joined));
    events.onChatRooms.trigger(new Map());
    await clock.pass(5);
    expect(told).toEqual([true, false]);
    expect(rooms.getChatRoomMemberListCached(nord)?.myNick).toBeUndefined();
  });
});

it('nobody who only phones waits for rooms', () => {
  const { rooms, user } = setUp();
  user.trigger({ userChatId: '' });
  expect(rooms.onRoomList.value).toEqual({ rooms: [], groups: [] });
});

it('finds rooms with the groups that they are in', async () => {
  const { clock, rooms } = setUp();
  await clock.pass(5);
  const results: unknown[] = [];
  rooms.observePresenceList(0, 'nord').subscribe(({ presences, groups, haveMore }) => {
    results.push([presences.map(({ name }) => name), groups.map(({ name }) => name), haveMore]);
  });
  expect(results).toEqual([[['Projekt Nordlicht'], ['Projekte'], false]]);
});
