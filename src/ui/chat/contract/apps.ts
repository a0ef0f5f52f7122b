import type { AppType } from '../../shell/contract/layout';
import { screenChoiceApp } from '../../webrtc/contract/screen-choice';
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
