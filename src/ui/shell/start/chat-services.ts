import { inject } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { systemClock } from '../../../foundation/clock';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowHelper } from '../../../foundation/contract/windows';
import { ChatService, chatDescription } from '../../chat/contract/chat';
import { watchAttention } from '../../chat/service/attention';
import { createChat } from '../../chat/service/chat-service';
import { NotificationService } from '../../notifications/contract/notifications';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';

export const chatTable: PlacementTable = [
  place({
    key: ChatService,
    seats: sessionSeats.chat,
    description: chatDescription,
    create: () =>
      createChat({
        clock: systemClock,
        api: inject(ApiClientService),
        login: inject(LoginService),
        rights: inject(RightsService),
        texts: inject(TranslateService),
        notifications: inject(NotificationService),
        // The windows of the desktop application know it themselves before they ask.
        attended: WindowHelper.inWindow('Browser') ? watchAttention() : new DataEventDispatcher(true),
      }),
  }),
];
