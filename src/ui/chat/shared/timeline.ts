import { inputBinding, signal } from '@angular/core';
import type { HeightByLayout } from '../../shell/contract/layout';
import type { EntryViews, MessageBoxFactory } from '../../timeline/contract/entry-view';
import { MessageBoxComponent } from '../box/message-box.component';
import { ChatEntryComponent } from '../entries/chat-entry.component';
import { ChatInviteEntryComponent } from '../entries/chat-invite-entry.component';
import { ChatLinkEntryComponent } from '../entries/chat-link-entry.component';
import { ChatRoomMessageEntryComponent } from '../entries/chat-room-message-entry.component';
import { EntryActions } from '../entries/entry-actions';

/** What timelines show of the chat. */
export const chatEntryViews: EntryViews = {
  Chat: ChatEntryComponent,
  ChatLink: ChatLinkEntryComponent,
  ChatLinkGroup: ChatLinkEntryComponent,
  ChatRoomInvite: ChatInviteEntryComponent,
  IncomingChatInvite: ChatInviteEntryComponent,
  ChatRoomMessage: ChatRoomMessageEntryComponent,
};

/** What these share in one timeline. */
export const chatEntryProviders = [EntryActions];

const defaultHeight = 58;

export const createMessageBox: MessageBoxFactory = (info) => {
  const height = signal<HeightByLayout>({
    Small: defaultHeight,
    Medium: defaultHeight,
    Large: defaultHeight,
  });
  return {
    stickyType: MessageBoxComponent,
    stickyHeightByLayoutType: height,
    bindings: [inputBinding('info', () => info), inputBinding('height', () => height)],
  };
};
