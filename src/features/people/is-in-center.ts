import { inject } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { LayoutManager } from '#ui/frame/contract/layout';

/** Tells whether a conversation stands in the center, to mark its row. Runs where `inject` works. */
export function injectIsInCenter(): (jid: string | undefined, isRoom?: boolean) => boolean {
  const layout = inject(LayoutManager);
  const timelines = inject(TimelineOpenService, { optional: true });
  return (jid, isRoom = false) => {
    if (!jid || !timelines) return false;
    const timeline = isRoom ? timelines.getRoomTimelineForJid(jid) : timelines.getPersonTimelineForJid(jid);
    return !!timeline && timeline.appId === layout.centerAppRef()?.appId;
  };
}
