/*
 * Wires up the chat side of a session: the chat itself, its outbox, rooms, the user's own status,
 * uploads, emoji preferences and the chat entries of the timeline. ChatService is the base, since
 * the outbox, rooms, own status and timeline inject it, and the timeline adds the outbox and the
 * rooms on top. Dependencies therefore run one way, and an injection from ChatService back to one
 * of these would close a circle that Angular refuses to resolve. Services that may be missing in
 * some windows are injected as optional.
 */
import { inject } from '@angular/core';
import { ChatClientService } from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { systemClock } from '../../../foundation/clock';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import { BrowserStorageService } from '../../../foundation/contract/storage';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowHelper } from '../../../foundation/contract/windows';
import { LogoutService } from '../../../host/contract/logout';
import { OsIntegrationService } from '../../../host/contract/os-integration';
import { ChatService, chatDescription } from '../../chat/contract/chat';
import { ChatOutbox, chatOutboxDescription } from '../../chat/contract/outbox';
import { StatusAppService } from '../../chat/contract/own-status';
import { RoomService, roomDescription } from '../../chat/contract/rooms';
import { FileUploadService } from '../../chat/contract/upload';
import { EmojiPreferences } from '../../chat/emoji/emoji-preferences';
import { IndexedDbOutboxStore } from '../../chat/outbox/indexed-db-store';
import { ChatOutboxImpl } from '../../chat/outbox/outbox';
import { RoomServiceImpl } from '../../chat/rooms/room-service';
import { watchAttention } from '../../chat/service/attention';
import { createChat } from '../../chat/service/chat-service';
import { StatusAppServiceImpl } from '../../chat/status/own-status-service';
import { ChatTimelineEntryServiceImpl } from '../../chat/timeline/chat-source';
import { FileUploadServiceImpl } from '../../chat/upload/file-upload-service';
import { NotificationService } from '../../notifications/contract/notifications';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { PresenceService } from '../../people/contract/presence';
import { LocalCacheService } from '../../people/shared/local-cache-service';
import { NativeIntegrationService } from '../../phone-shell/contract/native-integration';
import { NativePushStatusService } from '../../phone-shell/contract/push-status';
import { SettingsStoreService } from '../../settings/contract/settings-store';
import { ChatTimelineEntryService } from '../../timeline/contract/sources';
import { AccessCheckerService } from '../contract/access-checker';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';

export const chatTable: PlacementTable = [
  place({
    key: ChatService,
    seats: sessionSeats.chat,
    description: chatDescription,
    // Attention is watched only where inWindow('Browser') holds; elsewhere a dispatcher created
    // with true takes its place. The choice is made once, when the chat is created.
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
    // The login is looked up first because both the name of the store and the clean-up at logout
    // depend on it.
    create: () => {
      const login = inject(LoginService);
      // The name keeps the messages of different servers and users apart. Server S, original user
      // "boss" and user "guest" give "outbox S boss guest"; without an original name two blanks
      // stand in a row. It is computed once, so the user has to be known by now: with no user the
      // name would end in "undefined", and a later change of user does not rename the store.
      const store = new IndexedDbOutboxStore(
        `outbox ${login.baseUrl} ${login.user.value?.originalUserName ?? ''} ${login.user.value?.userName}`,
      );
      const outbox = new ChatOutboxImpl(inject(ChatService), store, systemClock);
      // Stored messages are dropped only when the logout asks to clear 'All'; with another value
      // they stay in the store under the same name. The listener does not wait for the clearing to
      // finish.
      login.onBeforeLogout.on(({ clearLocalStorage }) => {
        if (clearLocalStorage === 'All') void store.clear();
      });
      return outbox;
    },
  }),
  place({
    key: RoomService,
    seats: sessionSeats.rooms,
    description: roomDescription,
    // Gets the same ChatService as the outbox and the timeline, as it goes through the token.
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
    // An optional inject() yields null when nothing is provided, and ?? undefined turns that into
    // a plainly absent option. Presence, the operating system and push can therefore be missing
    // without the creation failing. The sends flag is true only where the window is of kind
    // 'Browser' or 'Api'.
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
      // Kept in a constant because filesUrl uses it after the factory has returned, when inject()
      // would throw.
      const api = inject(ApiClientService);
      return new FileUploadServiceImpl({
        client: new ChatClientService(api),
        // Read on each call, so a base URL that changes later is followed. An empty one is
        // returned as it is, instead of becoming the relative path "data/". No slash is inserted:
        // the base has to end with one, as "base/" gives "base/data/".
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
    // The outbox is injected beside the chat, so creating the timeline also creates the outbox
    // with its logout listener if that has not happened yet.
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
