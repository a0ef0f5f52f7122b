import { NgComponentOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  effect,
  forwardRef,
  Injector,
  inject,
  type Signal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { messageBoxOf } from '#features/chat/shared/message-boxes';
import { chatEntryProviders, chatEntryViews } from '#features/chat/shared/timeline';
import { TODAY } from '#features/people/shared/today';
import { WelcomeScreenComponent } from '#features/tour/shared/welcome/welcome-screen.component';
import { PlatformInfo } from '#foundation/contract/client';
import type { Remover } from '#foundation/contract/events';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { TranslatePipe } from '#ui/widgets/translate';
import { type EntryViews, TimelineEntryListInteractions } from '../contract/entry-view';
import { TimelineOpenService, type TimelineSettings, type TimelineView } from '../contract/open';
import { CallTimelineEntry } from '../entries/call-entries';
import { ChatTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';
import { ownEntryViews } from '../entry-views/entry-views';
import { TimelineFilter } from '../filter/timeline-filter';
import type { Anchor } from '../list/offsets';
import { createRows, estimateHeight, type TimelineRow } from '../list/rows';
import { TimelineEntryListComponent } from '../list/timeline-list.component';
import { createContainers, entriesOf } from '../service/containers';
import { followBeginning } from './beginning';
import { CollapsedDays } from './collapsed-days';
import { ContentsPipe } from './contents.pipe';
import { DayPipe, TimeOfDayPipe } from './day.pipe';
import { DeleteBarComponent } from './delete-bar.component';
import { canDelete, Deletion } from './deletion';
import { linkFilterMenu } from './filter-menu-link';
import { followFlags } from './flags';
import { addMessageBox } from './message-box';
import { MissingSourcesComponent } from './missing-sources.component';
import { PersonIntroductionComponent } from './person-introduction.component';
import { lastRead, ReadState } from './read-state';
import { RoomAccessComponent } from './room-access.component';
import { RoomIntroductionComponent } from './room-introduction.component';
import { holds, seekEntries } from './seek';
import { SenderFaceComponent } from './sender-face.component';
import { SenderNameComponent } from './sender-name.component';
import { offerSideApps } from './side-apps';
import { TimelineModel } from './timeline-model';
import { TimelineSearchComponent } from './timeline-search.component';
import { nameTimeline } from './timeline-title';
import { followWatched } from './watching';

/** Older entries are there before the user has scrolled to them. */
const loadAhead = 1500;

const views: EntryViews = { ...ownEntryViews, ...chatEntryViews };

/** What happened with the user, a person or a room, in the order of time. */
@Component({
  selector: 'app-timeline',
  imports: [
    ContentsPipe,
    DeleteBarComponent,
    DayPipe,
    MissingSourcesComponent,
    NgComponentOutlet,
    PersonIntroductionComponent,
    RoomIntroductionComponent,
    RoomAccessComponent,
    SenderFaceComponent,
    SenderNameComponent,
    TimeOfDayPipe,
    TimelineSearchComponent,
    TranslatePipe,
    TimelineEntryListComponent,
    WelcomeScreenComponent,
  ],
  providers: [
    TimelineModel,
    ReadState,
    Deletion,
    chatEntryProviders,
    { provide: TimelineEntryListInteractions, useExisting: forwardRef(() => TimelineComponent) },
  ],
  templateUrl: './timeline.component.html',
  styleUrl: './timeline.component.css',
  hostDirectives: [FileDropDirective],
  host: {
    tabindex: '0',
    '[class.narrow]': 'narrow()',
    '[class.dropping]': 'canWrite() && drop.dropping()',
    '(focusin)': 'passBy($event)',
  },
})
export class TimelineComponent extends TimelineEntryListInteractions implements TimelineView, AppHooks {
  private readonly app = inject<AppRef<TimelineSettings>>(AppRef);
  protected readonly model = inject(TimelineModel);
  protected readonly deletion = inject(Deletion);
  protected readonly canDelete = canDelete;
  private readonly injector = inject(Injector);
  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  private readonly reading = inject(ReadState);
  private readonly notifications = inject(NotificationService);
  protected readonly timelines = inject(TimelineOpenService);
  private readonly partner = nameTimeline(this.model);
  protected readonly drop = inject(FileDropDirective);
  private readonly list = viewChild<TimelineEntryListComponent<TimelineRow>>('list');
  protected readonly scroller = this.app.elementRef.nativeElement;
  protected readonly estimate = estimateHeight;
  protected readonly today = inject(TODAY);

  protected readonly narrow = computed(() => this.app.area() !== 'Center' || this.app.viewPortInfo().small);

  readonly jid = computed(() => (this.model.type() === 'Own' ? undefined : this.model.filter().jid));
  readonly personId = this.partner.personId;
  readonly groupChat = computed(() => this.model.filter().groupChat);
  readonly ownTimeline = computed(() => this.model.type() === 'Own');
  readonly chatRoomDeleteAllowed = computed(() => !!this.partner.room()?.chatRoomInfo.historyDeleteAccess);
  readonly unreadStableIds = this.reading.unreadStableIds;
  readonly readUntil = computed(() => lastRead(this.model.result()?.values ?? []));
  private readonly flags = followFlags();
  readonly flagged = computed<ReadonlySet<string>>(() => new Set(this.flags.flagged()));
  private readonly isBeginning = followBeginning(this.model);
  private readonly access = viewChild(RoomAccessComponent);
  /** What is said in a room is for those who are in it. */
  protected readonly chatRoomLeft = computed(() => !!this.access()?.chatRoomLeft());
  protected readonly introduces = computed(
    () =>
      this.chatRoomLeft() ||
      (this.isBeginning() && (!!this.jid() || this.ownTimeline()) && !this.model.filter().searchTerm),
  );

  private readonly unsent = dataEventToSignal(inject(ChatOutbox).waiting, { initialValue: [] });
  /** Whoever is no longer in a room still reaches what they could not send there. */
  private readonly days = computed(() => {
    const days = this.model.result()?.values ?? [];
    if (!this.chatRoomLeft()) return days;
    const isUnsent = (entry: TimelineEntry) =>
      entry instanceof ChatTimelineEntry && this.unsent().some(({ id }) => id === entry.content.stableId);
    return createContainers(entriesOf(days).filter(isUnsent));
  });
  protected readonly collapsedDays = new CollapsedDays();
  protected readonly rows = computed(() =>
    createRows(this.days(), {
      reverse: this.model.newestFirst(),
      newSince: this.reading.newSince(),
      isOwn: this.reading.isOwn,
      haveMore: this.model.haveMore(),
      isCollapsed: this.collapsedDays.has,
    }),
  );
  protected readonly isEmpty = computed(() => !this.rows().length);
  /** Without a source to ask, nothing will ever come. */
  protected readonly isLoading = computed(
    () =>
      !this.chatRoomLeft() &&
      (!this.model.result() ||
        (this.model.result()!.sources.size > 0 && (this.model.loading() || this.model.waiting()))),
  );
  protected readonly dayAtTop = computed(() => this.list()?.firstVisible()?.day);
  protected readonly canJump = computed(() => this.rows().length > 0 && this.list()?.atNewest() === false);
  protected readonly highlighted = signal<ReadonlySet<string>>(new Set());
  protected readonly canWrite: Signal<boolean>;

  constructor() {
    super();
    this.app.setTitleFunctions({ supportsSearch: true, queryPending: this.model.loading });
    // Its messages give way to a growing message box, or it would fold up while one writes.
    effect(() => {
      const box = this.app.stickyBottom()?.stickyHeightByLayoutType().Large ?? 0;
      const height = Math.max(100, 284 - Math.max(58, box));
      this.app.setLayoutingPreferences({ sizes: [{ width: 280, height }], stretchable: true });
    });
    followWatched(this.app, this.reading.watched);
    effect(() => {
      if ((this.list()?.roomToOldest() ?? Number.POSITIVE_INFINITY) < loadAhead) this.model.loadMore();
    });
    effect(() => {
      const list = this.list();
      this.reading.watched();
      this.unreadStableIds();
      this.rows();
      list?.view();
      if (list) untracked(() => this.reading.lookSoon(() => list.visibleRows(0.8)));
    });
    effect(() => {
      const days = this.model.result()?.values;
      const newest = days?.at(-1)?.groups.flatMap(({ entries }) => entries) ?? [];
      untracked(() => this.reading.checkNewest(newest));
    });
    this.canWrite = addMessageBox(this.model, this.partner.name, this.chatRoomLeft, () => {
      this.model.showMessages();
      this.scrollToNewest();
    });
    this.drop.fileDrop.subscribe(async (dropped) => {
      // The browser may empty its list as soon as the event is over.
      const files = [...dropped];
      if (this.canWrite()) (await messageBoxOf(this.app)).uploadTransferFiles(files);
    });
    offerSideApps(this.model);
    if (!this.model.settings().hideFilterButton) linkFilterMenu(this.model);
  }

  // What the layout asks

  /** Whoever opens a conversation wants to write; the arrow keys scroll through all others. */
  focus(): void {
    this.scroller.focus({ preventScroll: true });
    // A phone would cover half of the conversation with its keyboard.
    if (PlatformInfo.isTouch()) return;
    const ready = this.focusMessageBox();
    this.keyboard?.waitFor(ready);
  }

  /** Whoever comes back wants to write, and not to press once more what they have pressed among the messages. */
  protected passBy(event: Event): void {
    // The layout brings the keyboard back to where it last heard of it.
    if (this.canWrite() && !FocusHelper.isTextField(event.target)) event.stopPropagation();
  }

  private get messageField(): HTMLElement | null | undefined {
    const footer = document.querySelector(`.decorator[data-app-id="${this.app.appId}"]`);
    return footer?.querySelector<HTMLElement>('[contenteditable="true"], textarea');
  }

  /** Whoever tabs out of the search bar comes to the newest end, and not to the oldest of all entries. */
  protected skipToNewest(event: Event): void {
    const [bar, { newestFirst }] = [event.currentTarget as HTMLElement, this.model];
    if (newestFirst() || FocusHelper.getFocusableElements(bar).at(-1) !== event.target) return;
    const target = this.messageField ?? FocusHelper.getFocusableElements(this.scroller).at(-1);
    if (!target || bar.contains(target)) return;
    event.preventDefault();
    target.focus();
  }

  /** The box comes a few frames after the timeline. On the way into a room, it isn't known yet what that asks for first. */
  private async focusMessageBox(frames = 30): Promise<void> {
    if (document.activeElement !== this.scroller) return;
    const isEntering = !!this.access()?.joiningRoom();
    // It knows where its cursor belongs, and the browser would begin before what is written.
    if (this.messageField && !isEntering && !this.chatRoomLeft()) (await messageBoxOf(this.app)).focus();
    else if (isEntering || (frames && this.jid())) {
      await new Promise(requestAnimationFrame);
      await this.focusMessageBox(isEntering ? frames : frames - 1);
    }
  }

  scrollElement(): ElementRef<HTMLElement> {
    return this.app.elementRef;
  }

  isEndlessScrollUp(): boolean {
    return !this.model.newestFirst();
  }

  /** The entry that is being read, as pixels mean nothing once older entries have arrived. */
  pixelToCustomScrollPos(): unknown {
    const list = this.list();
    if (!list) return undefined;
    return list.anchor ? { ...list.anchor, loaded: this.model.filter().historyCount } : 'newest';
  }

  customScrollPosToPixel(place: unknown) {
    const list = this.list();
    if (!list?.rows().length) return undefined;
    const { key, offset, loaded } = place as Anchor & { readonly loaded: number };
    if (place !== 'newest' && !list.scrollTo(key, offset)) {
      if (this.model.loadAtLeast(loaded)) return undefined;
      list.scrollToNewest();
    }
    return {};
  }

  // What entries and other screens ask

  private readonly seek = seekEntries(this.model, this.rows, this.list, (key) =>
    this.highlightReferenceId(key),
  );

  scrollToReferenceId(referenceId: string): void {
    this.collapsedDays.openAll();
    this.seek(referenceId);
  }

  highlightReferenceId(referenceId: string): Remover {
    const key = this.rows().find((row) => holds(row, referenceId))?.key ?? referenceId;
    const change = (act: (ids: Set<string>) => void) =>
      this.highlighted.update((ids) => {
        const changed = new Set(ids);
        act(changed);
        return changed;
      });
    change((ids) => ids.add(key));
    return () => change((ids) => ids.delete(key));
  }

  toggleFlag(referenceId: string): void {
    this.flags
      .toggle(referenceId)
      .catch((error) => this.notifications.publishError(error, { key: 'timeline.flag.failed' }));
  }

  startMultiDelete(entry: TimelineEntry): void {
    this.deletion.start(entry);
    afterNextRender(() => this.stayAtNewest(), { injector: this.injector });
  }

  /** What takes its room at the end must not hide what stands there. */
  protected stayAtNewest(): void {
    if (this.list()?.atNewest()) this.scrollToNewest();
  }

  protected viewOf({ type }: TimelineEntry) {
    return views[type] ?? null;
  }

  /** Calls name both sides; everything else stands below the name of whoever it is from. */
  protected isFramed({ type }: TimelineEntry): boolean {
    return type === 'Chat' || type === 'ChatLink' || type === 'ChatLinkGroup' || type === 'Document';
  }

  protected scrollToNewest(): void {
    this.list()?.scrollToNewest();
  }

  protected readonly unreadAbove = computed(() => {
    const newSince = this.reading.newSince();
    const isNew = (row: TimelineRow) => row.kind !== 'entry' || Number(row.entry.date) > newSince!;
    const isFurtherUp = newSince !== undefined && this.model.haveMore() && this.rows().every(isNew);
    return (isFurtherUp && !!this.rows().length) || !!this.list()?.isAbove('unread');
  });

  protected jumpToUnread(): void {
    this.seek('unread');
  }

  /** So many calls are kept; the next ones begin where these end. */
  protected readonly canGoBack = computed(() => {
    const result = this.model.result();
    return !!result?.capacityLimitReached.has('calls') && !result.haveMore && this.model.type() === 'Calls';
  });

  protected readonly isEndOfOwnCalls = computed(
    () =>
      this.model.type() === 'Calls' &&
      this.model.filter().own &&
      !this.isEmpty() &&
      !this.model.loading() &&
      !this.model.haveMore() &&
      !this.canGoBack(),
  );

  protected moveCallsFilterTime(): void {
    const filter = this.model.filter();
    const { callsFilter = new TimelineFilter() } = filter;
    const times = entriesOf(this.model.result()?.values ?? []).flatMap((entry) =>
      entry instanceof CallTimelineEntry ? entry.content.startTime : [],
    );
    const { startTimeStart, orderDesc } = callsFilter;
    const bound = orderDesc
      ? { startTimeEnd: new Date(Math.max(Math.min(...times) + 1, Number(startTimeStart ?? 0))) }
      : { startTimeStart: new Date(Math.max(...times) + 1) };
    this.model.setFilter(filter.with({ callsFilter: callsFilter.with(bound) }));
  }

  protected endMark(): void {
    this.reading.endMark();
  }
}
