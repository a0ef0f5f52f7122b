import { DestroyRef, inject } from '@angular/core';
import { ChatClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { ChatService, chatDescription, type OutgoingMessage } from '#features/chat/contract/chat';
import {
  ChatOutbox,
  chatOutboxDescription,
  deletes,
  type WaitingMessage,
} from '#features/chat/contract/outbox';
import { StatusAppService } from '#features/chat/contract/own-status';
import { RoomService, roomDescription } from '#features/chat/contract/rooms';
import { EmojiPreferences } from '#features/chat/emoji/emoji-preferences';
import { type HeldMessage, HeldMessages } from '#features/chat/outbox/held-messages';
import { IndexedDbOutboxStore } from '#features/chat/outbox/indexed-db-store';
import { ChatOutboxImpl } from '#features/chat/outbox/outbox';
import { RoomServiceImpl } from '#features/chat/rooms/room-service';
import { watchAttention } from '#features/chat/service/attention';
import { createChat } from '#features/chat/service/chat-service';
import { StatusAppServiceImpl } from '#features/chat/status/own-status-service';
import { ChatTimelineEntryServiceImpl } from '#features/chat/timeline/chat-source';
import { FileUploadServiceImpl } from '#features/chat/upload/file-upload-service';
import { PresenceService } from '#features/people/contract/presence';
import { LocalCacheService } from '#features/people/shared/local-cache-service';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { NativePushStatusService } from '#features/phone-shell/contract/push-status';
import { ChatTimelineEntryService } from '#features/timeline/contract/sources';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { BrowserStorageService } from '#foundation/contract/storage';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { LogoutService } from '#host/contract/logout';
import { OsIntegrationService } from '#host/contract/os-integration';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { FileUploadService } from '#ui/frame/contract/upload';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

/** What the user has written waits there until the server has it. */
function storeOf<T extends WaitingMessage>(name: string): IndexedDbOutboxStore<T> {
  const login = inject(LoginService);
  const { originalUserName = '', userName } = login.user.value ?? {};
  const store = new IndexedDbOutboxStore<T>(`${name} ${login.baseUrl} ${originalUserName} ${userName}`);
  const remove = login.onBeforeLogout.on(({ clearLocalStorage }) => {
    if (clearLocalStorage === 'All') void store.clear();
  });
  inject(DestroyRef).onDestroy(() => {
    remove();
    store.close();
  });
  return store;
}

/** The user may be elsewhere, or have answered in a notification. */
function tellOfFailure(): (message: OutgoingMessage) => void {
  const [chat, notifications] = [inject(ChatService), inject(NotificationService)];
  const presence = inject(PresenceService, { optional: true });
  const nameOf = (jid: string) =>
    chat.onChatRooms.value?.get(JidHelper.getBareJidLowerCase(jid))?.name ||
    presence?.getPersonPresenceCached(jid)?.displayName ||
    JidHelper.getAccount(jid);
  return (message) => {
    const failed = deletes(message) ? 'chat.deleteFailedLater' : 'chat.sendFailedLater';
    const key = message.reaction ? 'chat.reactionFailed' : failed;
    notifications.publishError(undefined, { key, args: nameOf(message.receiverUri) });
  };
}

export const chatTable: PlacementTable = [
  place({
    key: ChatService,
    seats: sessionSeats.chat,
    description: chatDescription,
    create: () =>
      createChat({
        clock: systemClock,
        api: inject(ApiClientService),
        login: inject(LoginService),
        rights: inject(RightsService),
        texts: inject(TranslateService),
        notifications: inject(NotificationService),
        cache: new LocalCacheService(inject(BrowserStorageService)),
        // The windows of the desktop application know it themselves before they ask.
        attended: WindowHelper.inWindow('Browser') ? watchAttention() : new DataEventDispatcher(true),
      }),
  }),
  place({
    key: ChatOutbox,
    seats: sessionSeats.chatOutbox,
    description: chatOutboxDescription,
    create: () => new ChatOutboxImpl(inject(ChatService), storeOf('outbox'), systemClock, tellOfFailure()),
  }),
  place({
    key: HeldMessages,
    seats: sessionSeats.heldMessages,
    create: () =>
      new HeldMessages(
        inject(ChatOutbox),
        inject(FileUploadService),
        storeOf<HeldMessage>('held'),
        systemClock,
        tellOfFailure(),
      ),
  }),
  place({
    key: RoomService,
    seats: sessionSeats.rooms,
    description: roomDescription,
    create: () =>
      new RoomServiceImpl({
        chat: inject(ChatService),
        login: inject(LoginService),
        store: inject(SettingsStoreService),
        clock: systemClock,
      }),
  }),
  place({
    key: StatusAppService,
    seats: sessionSeats.ownStatus,
    create: () =>
      new StatusAppServiceImpl({
        store: inject(SettingsStoreService),
        chat: inject(ChatService),
        login: inject(LoginService),
        presence: inject(PresenceService, { optional: true }) ?? undefined,
        notifications: inject(NotificationService),
        os: inject(OsIntegrationService, { optional: true }) ?? undefined,
        push: inject(NativePushStatusService, { optional: true }) ?? undefined,
        sends: WindowHelper.inWindow('Browser', 'Api'),
      }),
  }),
  place({
    key: FileUploadService,
    seats: sessionSeats.fileUpload,
    create: () => {
      const api = inject(ApiClientService);
      return new FileUploadServiceImpl({
        client: new ChatClientService(api),
        filesUrl: () => api.baseUrl && `${api.baseUrl}data/`,
        displays: inject(EntityDisplayService, { optional: true }) ?? undefined,
        logout: inject(LogoutService, { optional: true }) ?? undefined,
        texts: inject(TranslateService),
        notifications: inject(NotificationService),
        clock: systemClock,
        shell: inject(NativeIntegrationService, { optional: true }) ?? undefined,
      });
    },
  }),
  place({
    key: EmojiPreferences,
    seats: sessionSeats.emojiPreferences,
    create: () => new EmojiPreferences(inject(SettingsStoreService)),
  }),
  place({
    key: ChatTimelineEntryService,
    seats: sessionSeats.chatTimeline,
    create: () =>
      new ChatTimelineEntryServiceImpl({
        chat: inject(ChatService),
        outbox: inject(ChatOutbox),
        rooms: inject(RoomService),
        login: inject(LoginService),
        features: inject(AccessCheckerService),
      }),
  }),
];
