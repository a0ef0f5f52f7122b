import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { EqualityHelper } from '#foundation/contract/equality';
import type { CallTimelineEntry } from '../entries/call-entries';
import type { ChatTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry, TimelineEntryType } from '../entries/entry';
import { type CallConditions, TimelineFilter } from './timeline-filter';

/** `TaskRecent`: open tasks, and those that were done since yesterday. */
export type TimelineQuickFilterType =
  'Call' | 'VoiceBox' | 'Fax' | 'Chat' | 'Document' | 'Task' | 'TaskRecent' | 'Event';

/** All that a timeline can show, in the order in which it is offered. */
export const availableQuickFilters: readonly TimelineQuickFilterType[] = [
  'Call',
  'VoiceBox',
  'Fax',
  'Chat',
  'Document',
  'Task',
  'TaskRecent',
];
export const QUICK_FILTER_CALLS: readonly TimelineQuickFilterType[] = ['Call', 'VoiceBox', 'Fax'];
export const QUICK_FILTER_CHAT: readonly TimelineQuickFilterType[] = [
  'Chat',
  'Document',
  'Task',
  'TaskRecent',
];

const recentMsecs = 24 * 60 * 60 * 1000;

export type TimelineQuickFilterFields = Pick<
  TimelineQuickFilter,
  | 'own'
  | 'ownActive'
  | 'jid'
  | 'personId'
  | 'groupChat'
  | 'showJoinLeaveMessages'
  | 'historyDate'
  | 'historyCount'
  | 'searchTerm'
  | 'callsFilter'
  | 'quickFilters'
  | 'mergeSimilarCalls'
>;

/** Describes one timeline completely. A value: a change makes a new one. */
export class TimelineQuickFilter {
  /** The user's own timeline. */
  readonly own: boolean;
  /** The own timeline shows the own calls; the user's choice. */
  readonly ownActive: boolean;
  /** Of the person or room. */
  readonly jid?: string;
  readonly personId?: number;
  readonly groupChat: boolean;
  readonly showJoinLeaveMessages: boolean;
  /** From here, history is read backwards. */
  readonly historyDate: Date;
  readonly historyCount: number;
  readonly searchTerm?: string;
  readonly callsFilter?: TimelineFilter;
  readonly quickFilters: ReadonlySet<TimelineQuickFilterType>;
  readonly mergeSimilarCalls: boolean;

  constructor(fields: Partial<TimelineQuickFilterFields> = {}) {
    const { quickFilters = new Set(availableQuickFilters) } = fields;
    this.own = fields.own ?? false;
    this.ownActive = fields.ownActive ?? true;
    this.jid = fields.jid || undefined;
    this.personId = fields.personId || undefined;
    this.groupChat = fields.groupChat ?? false;
    this.showJoinLeaveMessages = fields.showJoinLeaveMessages ?? false;
    this.historyDate = fields.historyDate ?? new Date();
    this.historyCount = fields.historyCount ?? 50;
    this.searchTerm = fields.searchTerm;
    this.callsFilter = fields.callsFilter;
    this.quickFilters = new Set(availableQuickFilters.filter((kind) => quickFilters.has(kind)));
    this.mergeSimilarCalls = fields.mergeSimilarCalls ?? false;
  }

  with(fields: Partial<TimelineQuickFilterFields>): TimelineQuickFilter {
    return new TimelineQuickFilter({ ...this, ...fields });
  }

  get allSelected(): boolean {
    return this.quickFilters.size === availableQuickFilters.length;
  }
  get anySelected(): boolean {
    return this.quickFilters.size > 0;
  }
  get calls(): boolean {
    return this.quickFilters.has('Call');
  }
  get voiceBox(): boolean {
    return this.quickFilters.has('VoiceBox');
  }
  get fax(): boolean {
    return this.quickFilters.has('Fax');
  }
  get documents(): boolean {
    return this.quickFilters.has('Document');
  }
  get chatMessages(): boolean {
    return this.quickFilters.has('Chat');
  }
  get tasks(): boolean {
    return this.quickFilters.has('Task');
  }
  get tasksOpen(): boolean {
    return this.quickFilters.has('TaskRecent');
  }

  /** Exactly these kinds, whatever else there is. */
  showsOnly(kinds: readonly TimelineQuickFilterType[]): boolean {
    return this.quickFilters.size === kinds.length && kinds.every((kind) => this.quickFilters.has(kind));
  }

  /** Out of the full view, a choice narrows it to the given kinds; the first of them decides for all. */
  toggleQuickFilter(...kinds: readonly TimelineQuickFilterType[]): TimelineQuickFilter {
    const [first] = kinds;
    if (!first) return this;
    const rest = [...this.quickFilters].filter((kind) => !kinds.includes(kind));
    const others = this.allSelected ? [] : rest;
    const add = this.allSelected || !this.quickFilters.has(first);
    const changed = this.with({ quickFilters: new Set([...others, ...(add ? kinds : [])]) });
    return changed.showsOnly([...this.quickFilters]) ? this : changed;
  }

  activateAll(): TimelineQuickFilter {
    return this.with({ quickFilters: new Set(availableQuickFilters) });
  }

  /** Whether both describe the same timeline; how much of it is loaded doesn't count. */
  similar(other: TimelineQuickFilter | undefined): boolean {
    return (
      !!other &&
      this.groupChat === other.groupChat &&
      this.sameSubject(other) &&
      this.mergeSimilarCalls === other.mergeSimilarCalls &&
      this.ownActive === other.ownActive &&
      this.searchTerm === other.searchTerm &&
      EqualityHelper.equals(this.quickFilters, other.quickFilters) &&
      EqualityHelper.equals(this.callsFilter, other.callsFilter)
    );
  }

  private sameSubject(other: TimelineQuickFilter): boolean {
    if (this.groupChat) return this.jid === other.jid;
    if (this.own || other.own) return this.own === other.own;
    if (this.jid) return this.jid === other.jid;
    if (this.personId) return this.personId === other.personId;
    return !other.jid && !other.personId;
  }

  visibleByType(entry: TimelineEntry | undefined, now = Date.now()): boolean {
    if (!entry) return false;
    const kind = kinds[entry.type];
    if (kind) return this.quickFilters.has(kind);
    if (entry.type === 'ChatRoomMessage') return this.groupChat;
    if (entry.type === 'Call') {
      const { answeringMachine, fax } = (entry as CallTimelineEntry).content;
      return answeringMachine ? this.voiceBox : fax ? this.fax : this.calls;
    }
    const message = (entry as ChatTimelineEntry).content;
    return this.chatMessages || (this.tasks && !!message.todo) || (this.tasksOpen && isRecent(message, now));
  }

  toJson(): Readonly<Record<string, unknown>> {
    return {
      own: this.own,
      ownActive: this.ownActive,
      jid: this.jid,
      personId: this.personId,
      groupChat: this.groupChat,
      showJoinLeaveMessages: this.showJoinLeaveMessages,
      historyDate: this.historyDate.toISOString(),
      historyCount: this.historyCount,
      searchTerm: this.searchTerm,
      callsFilter: this.callsFilter?.toJson(),
      quickFilters: [...this.quickFilters],
      mergeSimilarCalls: this.mergeSimilarCalls,
    };
  }

  static fromJson(json: Readonly<Record<string, unknown>>): TimelineQuickFilter {
    const { historyDate, callsFilter, quickFilters } = json;
    return new TimelineQuickFilter({
      ...json,
      historyDate: historyDate ? new Date(historyDate as string) : undefined,
      callsFilter: callsFilter ? TimelineFilter.fromJson(callsFilter as CallConditions) : undefined,
      quickFilters: quickFilters ? new Set(quickFilters as TimelineQuickFilterType[]) : undefined,
    });
  }
}

/** Calls and messages are of several kinds; what happens in a room always belongs there. */
const kinds: Partial<Record<TimelineEntryType, TimelineQuickFilterType>> = {
  OutgoingFax: 'Fax',
  ChatLink: 'Document',
  ChatLinkGroup: 'Document',
  Document: 'Document',
  IncomingChatInvite: 'Chat',
  ChatRoomInvite: 'Chat',
  Event: 'Event',
  Task: 'Task',
};

const isRecent = ({ todo }: ChatMessageData, now: number) =>
  !!todo && (!todo.resolvedAtTimestamp || now - todo.resolvedAtTimestamp < recentMsecs);
