import type { AppType } from '#ui/frame/contract/layout';

export interface StartNewChatSettings {
  readonly searchTerm?: string;
  /** Goes to whomever the user chooses. */
  readonly forwardedText?: string;
}

export const startNewChatApp: AppType<StartNewChatSettings> = {
  name: 'StartNewChat',
  load: () => import('../new-chat/start-new-chat.component').then((file) => file.StartNewChatAppComponent),
  createSettings: () => ({}),
};
