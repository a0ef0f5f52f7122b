import { inject } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import type { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { ContactRequest } from '#api/messages/contact-requests';
import { Person } from '#api/messages/contacts';
import { DaoQueryRequest } from '#api/messages/data-access';
import type { Group } from '#api/messages/organisation';
import { ChatService } from '#features/chat/contract/chat';
import { createDefaultChatRoomInfo } from '#features/people/shared/room-defaults';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import type { ActionError } from '#ui/forms/contract/entity-screen';

const log = getLogger('GroupRooms');

/** Makes a room for each group, named after it, and invites its members. */
export async function createRooms(
  api: ApiClientService,
  groups: readonly Group[],
): Promise<readonly ActionError[]> {
  const chat = inject(ChatService);
  const timelines = inject(TimelineOpenService);
  const user = inject(LoginService).user.value;
  const { usedLanguage } = inject(TranslateService);
  const chatIds = await chatIdsOf(api, groups);

  const create = async (group: Group): Promise<ActionError[]> => {
    const room = createDefaultChatRoomInfo(group.name ?? '', usedLanguage);
    if (user?.userChatId) room.ownerUsers = [user.userChatId];
    let jid: string;
    try {
      jid = (await chat.createChatRoom(room)).chatRoomJid;
    } catch (error) {
      log.reason(`Create chat room for group ${group.id}`, error)();
      return [{ id: group.id, messageKey: 'group.create-chat-room.failure' }];
    }
    try {
      await timelines.openForRoom(jid);
    } catch (error) {
      log.reason(`Open timeline for created room ${jid}`, error)();
      return [];
    }
    const others = (group.usersIds ?? []).filter((id) => id !== user?.userId);
    await Promise.all(others.map((id) => invite(chat, id ?? 0, chatIds.get(id ?? 0), jid)));
    return [];
  };
  return (await Promise.all(groups.map(create))).flat();
}

async function invite(
  chat: ChatService,
  userId: number,
  chatId: string | undefined,
  room: string,
): Promise<void> {
  if (!chatId) return log.w(`No chat id for user ${userId}`)();
  try {
    await chat.sendInvite(chatId, room);
  } catch (error) {
    log.reason(`Send invite to ${chatId} for ${room}`, error)();
  }
}

/** Where the members can be reached, by their user ids. */
async function chatIdsOf(
  api: ApiClientService,
  groups: readonly Group[],
): Promise<ReadonlyMap<number, string>> {
  const groupIds = groups.map(({ id }) => id);
  const request = ContactRequest.of({ mode: 'Person', hasChatUser: true, groupIds });
  try {
    const answer = await new ContactClientService(api).query(
      DaoQueryRequest.of({ request, fieldList: ['ApiDetails'] }),
    );
    const people = (answer.full ?? []).filter((contact) => contact instanceof Person);
    return new Map(
      // Whoever has several logins is invited once.
      people.map(({ personAddress, usersIds }) => [usersIds?.[0] ?? 0, personAddress?.chatId ?? '']),
    );
  } catch (error) {
    log.reason(`Query contacts of group ids ${groupIds}`, error)();
    return new Map();
  }
}
