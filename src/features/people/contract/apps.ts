import type { KeyReceiver } from '#features/calls/contract/dial-pad';
import type { AppType, LayoutManager } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { dialCardApp } from './dial-card';
import type { PresenceFilterSettingsType } from './filter-settings';
import { SearchRequest } from './search';

/** The presence list beside the center. */
export const presenceApp: AppType = {
  name: 'PresenceAppComponent',
  load: () => import('../list/presence-app.component').then((file) => file.PresenceAppComponent),
};

export interface PresenceMenuSettings {
  readonly type: PresenceFilterSettingsType;
  /** Somebody may be missing from the list. */
  readonly filtered?: boolean;
}

/** Whom a presence list shows. */
export const presenceMenuApp: AppType<PresenceMenuSettings> = {
  name: 'PresenceAppMenuComponent',
  load: () => import('../list/presence-menu.component').then((file) => file.PresenceAppMenuComponent),
  createSettings: () => ({ type: 'Sidebar' }),
};

export interface GroupEditorSettings {
  readonly name: string;
}

export const groupEditorApp: AppType<GroupEditorSettings> = {
  name: 'PresenceGroupEditor',
  load: () => import('../list/group-editor.component').then((file) => file.GroupEditorComponent),
};

export const newGroupApp: AppType = {
  name: 'PresenceNewGroup',
  load: () => import('../list/new-group.component').then((file) => file.NewGroupComponent),
};

export const addBuddyApp: AppType = {
  name: 'AddBuddyPopupComponent',
  load: () => import('../list/add-buddy.component').then((file) => file.AddBuddyComponent),
};

/** Finds everything, in the top bar. */
export const globalSearchApp: AppType = {
  name: 'GlobalSearchBoxComponent',
  load: () => import('../search/search-box.component').then((file) => file.GlobalSearchBoxComponent),
};

export const searchResultsApp: AppType<SearchRequest> = {
  name: 'GlobalSearchResultsComponent',
  load: () => import('../search/search-results.component').then((file) => file.GlobalSearchResultsComponent),
  createSettings: () => SearchRequest.empty,
};

/** Where the user dials. */
export const dialApp: AppType<unknown, KeyReceiver> = {
  name: 'Dial',
  load: () => import('../dial/dial-app.component').then((file) => file.DialAppComponent),
};

/** There is one, so it comes back where it was. */
export const dialPlace = { appId: 'app.dial', type: dialApp, area: 'Center' } as const;

/** The user's own status, in the top bar. */
export const ownStatusApp: AppType = {
  name: 'StatusControlApp',
  load: () => import('../own-status/own-status.component').then((file) => file.OwnStatusDisplayComponent),
};

export const statusPanelApp: AppType = {
  name: 'PhoneStatusPanelComponent',
  load: () => import('../own-status/status-panel.component').then((file) => file.PhoneStatusPanelComponent),
};

/** Without any of them, the inbox shows both. */
export interface InboxAppSettings {
  readonly chat?: boolean;
  readonly calls?: boolean;
}

/** The user's conversations and calls. */
export const inboxApp: AppType<InboxAppSettings> = {
  name: 'InboxApp',
  load: () => import('../recents/inbox.component').then((file) => file.InboxComponent),
  createSettings: () => ({}),
};

/** The conversations alone, where the calls stand elsewhere. */
export const chatInboxApp: AppType<InboxAppSettings> = {
  ...inboxApp,
  createSettings: () => ({ chat: true }),
};

export const roomsApp: AppType = {
  name: 'RoomsAppComponent',
  load: () => import('../rooms/rooms-app.component').then((file) => file.RoomsAppComponent),
};

export interface RoomPopupSettings {
  readonly roomJid: string;
  readonly titlebar?: boolean;
}

export const roomPopupApp: AppType<RoomPopupSettings> = {
  name: 'RoomPopupComponent',
  load: () => import('../rooms/room-popup.component').then((file) => file.RoomPopupComponent),
};

/** For the directives `clickPopup` and `hoverPopup`; the room is read when the popup opens. */
export const popupForJid = (jid: () => string | undefined, titlebar = false): PopupSettings => ({
  info: () => {
    const roomJid = jid();
    return roomJid ? { type: roomPopupApp, settings: { roomJid, titlebar }, subId: roomJid } : undefined;
  },
});

/** Who is in a room, beside its timeline. */
export const roomParticipantsApp: AppType<RoomPopupSettings> = {
  name: 'RoomParticipantsComponent',
  load: () => import('../rooms/room-participants.component').then((file) => file.RoomParticipantsComponent),
};

export const roomInviteApp: AppType<RoomPopupSettings> = {
  name: 'RoomInviteComponent',
  load: () => import('../rooms/room-invite.component').then((file) => file.RoomInviteComponent),
};

export interface RoomFormSettings {
  /** Absent for a new room. */
  readonly roomJid?: string;
  readonly roomName?: string;
  /** Of another server; begins with the form that joins it. */
  readonly externalRoomJid?: string;
  readonly nickName?: string;
  readonly password?: string;
}

export const roomFormApp: AppType<RoomFormSettings> = {
  name: 'ChatRoomForm',
  load: () => import('../rooms/chat-room-form.component').then((file) => file.ChatRoomFormController),
  createSettings: () => ({}),
};

/** Lets the user enter a room of another server, which may ask for a name and a password. */
export const createJoinExternal = (
  layout: LayoutManager,
  externalRoomJid: string,
  nickName?: string,
  password?: string,
): Promise<unknown> =>
  layout.openPopup(undefined, `room-${externalRoomJid}`, roomFormApp, {
    externalRoomJid,
    nickName,
    password,
  });

/** The same people with more room; the menu looks for this name. */
export const presenceListApp: AppType = {
  name: 'PresenceList',
  load: () => import('../list/presence-list.component').then((file) => file.PresenceListComponent),
};

export interface AddToContactSettings {
  readonly phoneNumber: string;
}

export const addToContactApp: AppType<AddToContactSettings> = {
  name: 'AddToContactComponent',
  load: () => import('../add-to-contact/add-to-contact.component').then((file) => file.AddToContactComponent),
};

export const peopleApps: readonly AppType[] = [
  presenceApp,
  presenceMenuApp,
  groupEditorApp,
  newGroupApp,
  addBuddyApp,
  dialCardApp,
  globalSearchApp,
  searchResultsApp,
  dialApp,
  ownStatusApp,
  statusPanelApp,
  inboxApp,
  roomsApp,
  roomPopupApp,
  roomFormApp,
  roomParticipantsApp,
  roomInviteApp,
  presenceListApp,
  addToContactApp,
];
