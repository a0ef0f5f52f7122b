import type { VcardPerson } from '#api/messages/presence';
import type { Vcard, VcardService } from '#features/people/contract/vcards';
import type { TimelineQuickFilter } from '../filter/quick-filter';

/** A person has a chat address and an id, and the sources need both; the business card knows the other one. */
export function isIncomplete({ own, groupChat, jid, personId }: TimelineQuickFilter): boolean {
  return !own && !groupChat && !jid !== !personId;
}

export function withCard(filter: TimelineQuickFilter, card: Vcard | undefined): TimelineQuickFilter {
  const { jid, personId } = (card ?? {}) as Partial<VcardPerson>;
  return isIncomplete(filter) && jid && personId ? filter.with({ jid, personId }) : filter;
}

export const completeFromCache = (filter: TimelineQuickFilter, cards: VcardService | undefined) =>
  isIncomplete(filter) ? withCard(filter, cards?.getVcardCached(filter.personId, filter.jid)) : filter;
