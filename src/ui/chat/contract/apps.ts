import type { AppType } from '../../shell/contract/layout';
import { emojiPickerApp } from '../emoji/emoji-picker-app';
import { mediaPreviewApp } from '../media/media-preview-app';
import { startNewChatApp } from '../new-chat/new-chat-app';
import { createPollApp } from '../polls/create-poll-app';

export const chatApps: readonly AppType[] = [
  createPollApp,
  emojiPickerApp,
  mediaPreviewApp,
  startNewChatApp,
] as AppType[];
