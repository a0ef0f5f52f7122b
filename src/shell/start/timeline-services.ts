import { computed, DestroyRef, Injector, inject, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { defer, type Observable } from 'rxjs';
import { CallClientService, TelephoneNumberClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import type { HistoryCall } from '#api/messages/call-history';
import { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { JournalDrafts } from '#features/call-screens/journal/journal-drafts';
import { ChatService } from '#features/chat/contract/chat';
import { PresenceService } from '#features/people/contract/presence';
import { VcardService } from '#features/people/contract/vcards';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { missedAndUnreadDescription, VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { PhoneNumberService } from '#features/timeline/contract/phone-numbers';
import { ChatTimelineEntryService } from '#features/timeline/contract/sources';
import { TimelineService } from '#features/timeline/contract/timeline';
import { TimelineCallsFilterService } from '#features/timeline/filter/named-filters';
import type { OpenNotes } from '#features/timeline/history/paged-history';
import { createHistorySources } from '#features/timeline/history/sources';
import { PhoneNumberServiceImpl } from '#features/timeline/numbers/phone-number-service';
import { SpecialNumbers } from '#features/timeline/numbers/special-numbers';
import { TimelineCacheService, type TimelineStore } from '#features/timeline/service/cache';
import { VoipMissedAndUnreadServiceImpl } from '#features/timeline/service/missed-service';
import { TimelineOpenServiceImpl } from '#features/timeline/service/open-service';
import { TimelineServiceImpl } from '#features/timeline/service/timeline-service';
import { systemClock } from '#foundation/clock';
import { BrowserStorageService } from '#foundation/contract/storage';
import { TranslateService } from '#foundation/contract/texts';
import { IndexedDbFactory } from '#foundation/storage/indexed-db';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

const optional = { optional: true } as const;

function timelineStore(): TimelineStore {
  const databases = inject(IndexedDbFactory, optional);
  if (databases) return databases.database('timeline');
  const storage = inject(BrowserStorageService);
  return {
    put: (key, value) => storage.storeString('timeline', key, false, JSON.stringify(value)),
    get: async (key) => JSON.parse((await storage.fetchString('timeline', key, false)) ?? 'null'),
  };
}

/** Nothing of notes is needed before there is a timeline. */
function openNotes(injector: Injector): OpenNotes<HistoryCall> {
  const drafts = () => untracked(() => injector.get(JournalDrafts));
  const calls = computed(() => [...drafts().all().keys()].join());
  let changes: Observable<string> | undefined;
  return {
    has: ({ callId = '' }) => drafts().all().has(callId),
    changes: defer(() => (changes ??= toObservable(calls, { injector }))),
  };
}

/** What happened: calls, messages and faxes in one list. */
export const timelineTable: PlacementTable = [
  place({
    key: IndexedDbFactory,
    seats: sessionSeats.indexedDb,
    create: () => {
      const login = inject(LoginService);
      const databases = new IndexedDbFactory(() => {
        const { userName, originalUserName } = login.user.value ?? {};
        return userName && login.baseUrl ? { userName, originalUserName, baseUrl: login.baseUrl } : undefined;
      });
      inject(DestroyRef).onDestroy(login.onBeforeLogout.on(() => void databases.end()));
      return databases;
    },
  }),
  place({
    key: TimelineService,
    seats: sessionSeats.timeline,
    create: () => {
      const calls = new CallClientService(inject(ApiClientService));
      const injector = inject(Injector);
      const notes = openNotes(injector);
      const history = createHistorySources(calls, inject(LoginService), inject(AccessCheckerService), notes);
      const chat = inject(ChatTimelineEntryService, optional);
      return new TimelineServiceImpl({
        sources: chat ? [chat, ...history] : history,
        cache: new TimelineCacheService(timelineStore(), systemClock),
        store: inject(SettingsStoreService),
        cards: inject(VcardService, optional) ?? undefined,
        hasOpenNote: notes.has,
      });
    },
  }),
  place({
    key: TimelineCallsFilterService,
    seats: sessionSeats.timeline,
    create: () => new TimelineCallsFilterService(inject(SettingsStoreService), inject(AccessCheckerService)),
  }),
  place({
    key: TimelineOpenService,
    seats: sessionSeats.timelineOpen,
    create: () => {
      const timeline = inject(TimelineService, optional);
      const rights = inject(RightsService);
      return new TimelineOpenServiceImpl({
        layout: inject(LayoutManager),
        hasRight: (right) => rights.hasRight(right),
        ownCallsActive: timeline?.ownTimelineOwnCallsActive,
        showJoinLeaveMessages: timeline?.groupTimelineShowJoinLeaveMessagesActive,
        cards: inject(VcardService, optional) ?? undefined,
        otherWindows: timeline ? undefined : inject(WindowManagementService),
      });
    },
  }),
  place({
    key: PhoneNumberService,
    seats: sessionSeats.timelineOpen,
    create: () => {
      const injector = inject(Injector);
      return new PhoneNumberServiceImpl({
        client: new TelephoneNumberClientService(inject(ApiClientService)),
        people: inject(PresenceService),
        displays: inject(EntityDisplayService),
        telephony: inject(VoipSettingsInfoService).voipSettingsInfo,
        user: inject(RightsService).onUser,
        texts: inject(TranslateService),
        localOwners: inject(CachingLocalAddressbookService, optional) ?? undefined,
        nameOfSpecial: (number) => untracked(() => injector.get(SpecialNumbers).nameOf(number)),
      });
    },
  }),
  place({
    key: VoipMissedAndUnreadService,
    seats: sessionSeats.missedAndUnread,
    description: missedAndUnreadDescription,
    create: () =>
      new VoipMissedAndUnreadServiceImpl(
        inject(ApiClientService),
        inject(ChatService).onGlobalUnreadMessageCount,
      ),
  }),
];
