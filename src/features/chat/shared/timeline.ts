import { inputBinding, signal } from '@angular/core';
import type { EntryViews, MessageBoxFactory } from '#features/timeline/contract/entry-view';
import type { HeightByLayout } from '#ui/frame/contract/layout';
import { RichTextEditorComponent } from '../box/rich-text-editor.component';
import { TimelineEntryChatComponent } from '../entries/chat-entry.component';
import { TimelineEntryChatRoomInviteComponent } from '../entries/chat-invite-entry.component';
import { TimelineEntryChatLinkComponent } from '../entries/chat-link-entry.component';
import { TimelineEntryChatRoomComponent } from '../entries/chat-room-message-entry.component';
import { EntryActions } from '../entries/entry-actions';

/** What timelines show of the chat. */
export const chatEntryViews: EntryViews = {
  Chat: TimelineEntryChatComponent,
  ChatLink: TimelineEntryChatLinkComponent,
  ChatLinkGroup: TimelineEntryChatLinkComponent,
  ChatRoomInvite: TimelineEntryChatRoomInviteComponent,
  IncomingChatInvite: TimelineEntryChatRoomInviteComponent,
  ChatRoomMessage: TimelineEntryChatRoomComponent,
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
    stickyType: RichTextEditorComponent,
    stickyHeightByLayoutType: height,
    bindings: [inputBinding('info', () => info), inputBinding('height', () => height)],
  };
};
