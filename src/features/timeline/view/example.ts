import { exampleConversation } from '#features/tour/shared/examples';
import type { TranslateService } from '#foundation/contract/texts';
import type { TimelineCacheResult } from '../contract/timeline';
import { CallTimelineEntry } from '../entries/call-entries';
import { ChatTimelineEntry } from '../entries/chat-entries';
import { createContainers } from '../service/containers';

/** What the guided tour shows in place of anybody's real conversation. */
export function createExample(texts: TranslateService): TimelineCacheResult {
  const { displayName, messages, call } = exampleConversation((key) => texts.getTranslation(key));
  const days = createContainers([
    ...messages.map(
      (message) =>
        new ChatTimelineEntry(
          ChatTimelineEntry.referenceIdFromStableId(message.stableId ?? ''),
          new Date(message.date),
          message,
        ),
    ),
    new CallTimelineEntry(CallTimelineEntry.referenceIdFromCallId(call.id), new Date(call.startTime), call),
  ]);
  return {
    cacheResult: false,
    loading: false,
    haveMore: false,
    waitingForFirstServerResponse: false,
    values: days.map((day) => ({
      ...day,
      groups: day.groups.map((group) => ({ ...group, displayText: displayName })),
    })),
    capacityLimitReached: new Set(),
    sources: new Map(),
  };
}
