import { effect, inject, type Signal, signal, untracked } from '@angular/core';
import { systemClock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { CallTimelineEntry } from '../entries/call-entries';
import { ChatTimelineEntry, messageOf } from '../entries/chat-entries';
import type { TimelineRow } from '../list/rows';
import type { TimelineEntryListComponent } from '../list/timeline-list.component';
import type { TimelineModel } from './timeline-model';

const highlightMsecs = 2000;

/** Scrolls to an entry, which stands out for a moment; older ones may have to be loaded first. */
export function seekEntries(
  model: TimelineModel,
  rows: Signal<readonly TimelineRow[]>,
  list: Signal<TimelineEntryListComponent<TimelineRow> | undefined>,
  highlight: (key: string) => Remover,
): (referenceId: string) => void {
  const notifications = inject(NotificationService);
  const sought = signal<string | undefined>(undefined);
  effect(() => {
    const [referenceId, shown] = [sought(), list()];
    // The list gets its rows a little later.
    if (!referenceId || shown?.rows() !== rows()) return;
    const key = rows().find((row) => holds(row, referenceId))?.key;
    if (!key && (model.loading() || model.result()?.cacheResult)) return;
    untracked(() => {
      const { searchTerm, jid, chatMessages, historyCount } = model.filter();
      // A search or another choice hides it.
      if (!key && (searchTerm || (jid && !chatMessages))) return model.showMessages();
      // Whatever lies far back is found in a few steps.
      if (!key && model.canLoadMore()) return void model.loadAtLeast(2 * historyCount);
      sought.set(undefined);
      if (!key) {
        notifications.publishInfo([{ key: 'timeline.entryNotFound' }]);
        return;
      }
      shown.scrollTo(key);
      systemClock.after(highlightMsecs, highlight(key));
    });
  });
  return (referenceId) => sought.set(referenceId);
}

/**
 * One entry may stand for several calls, and a file for its message; a quote may name a message by the id that its sender
 * gave it.
 */
export function holds(row: TimelineRow, referenceId: string): boolean {
  if (row.key === referenceId) return true;
  if (row.kind !== 'entry') return false;
  const { stableId, senderId } = messageOf(row.entry) ?? {};
  const calls = row.entry instanceof CallTimelineEntry ? row.entry.mergedSimilarCalls : [];
  return (
    [stableId, senderId].some((id) => id && ChatTimelineEntry.referenceIdFromStableId(id) === referenceId) ||
    calls.some((call) => call.referenceId === referenceId)
  );
}
