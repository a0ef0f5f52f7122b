import { inject } from '@angular/core';
import { RouteBuddyListClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import { TranslateService } from '#foundation/contract/texts';
import type { GroupActions } from './change-groups';

/** Runs where `inject` works. */
export function injectGroupActions(): GroupActions {
  const texts = inject(TranslateService);
  return {
    chat: inject(ChatService),
    routeBuddies: new RouteBuddyListClientService(inject(ApiClientService)),
    userId: inject(LoginService).user.value?.userId ?? 0,
    others: texts.getTranslation('app.rooms.others'),
  };
}
