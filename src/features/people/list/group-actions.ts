import { inject } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { injectUpdateRouteBuddy } from '../update-route-buddy';
import type { GroupActions } from './change-groups';

/** Runs where `inject` works. */
export const injectGroupActions = (): GroupActions => ({
  chat: inject(ChatService),
  updateRouteBuddy: injectUpdateRouteBuddy(),
});
