import { screenChoiceApp } from '#features/webrtc/contract/screen-choice';
import type { AppType } from '#ui/frame/contract/layout';
import { emojiFinderApp } from '../emoji/emoji-picker-app';
import { createPollApp } from '../polls/create-poll-app';
import { mediaPreviewApp } from './media-preview';
import { startNewChatApp } from './new-chat';

export const chatApps: readonly AppType[] = [
  createPollApp,
  emojiFinderApp,
  mediaPreviewApp,
  screenChoiceApp,
  startNewChatApp,
] as AppType[];
