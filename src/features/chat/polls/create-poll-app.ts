import type { AppType } from '#ui/frame/contract/layout';

/** A poll that is being written, and the conversation in which it is to be asked. */
export interface CreatePollSettings {
  readonly targetJid: string;
  readonly groupChat: boolean;
  readonly question?: string;
  readonly answers?: readonly string[];
  readonly selectedTimeMs?: number;
  readonly allowMultipleAnswers?: boolean;
}

export const createPollApp: AppType<CreatePollSettings> = {
  name: 'CreatePoll',
  load: () => import('./create-poll.component').then((file) => file.CreatePollComponent),
};
