import type { UserRight } from '#api/messages/roles';
import type { VcardService } from '#features/people/contract/vcards';
import type { IDataEvent } from '#foundation/contract/events';
import { IdGenerator } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { WindowManagementService } from '#host/contract/windows';
import type { LayoutManager } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import {
  type TimelineAppRef,
  TimelineOpenService,
  type TimelineSettings,
  type TimelineType,
  timelineApp,
} from '../contract/open';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { type CallConditions, TimelineFilter } from '../filter/timeline-filter';
import { completeFromCache, isIncomplete, withCard } from './complete-filter';
import {
  callsTimelineSettings,
  createTimelineSettings,
  filterOf,
  isSameTimeline,
  type OwnTimeline,
  ownTimelineSettings,
} from './timeline-settings';

const log = getLogger('TimelineOpenService');
/** Whoever clicked on somebody wants to see something soon. */
const longestWait = 2000;

export interface OpenSurroundings {
  readonly layout: LayoutManager;
  readonly hasRight: (right: UserRight) => boolean;
  readonly ownCallsActive?: IDataEvent<boolean>;
  readonly showJoinLeaveMessages?: IDataEvent<boolean>;
  readonly cards?: VcardService;
  /** In windows that show no timelines themselves. */
  readonly otherWindows?: WindowManagementService;
  /** Brings forward what is open, and nothing else. */
  readonly opensNothing?: boolean;
}

export class TimelineOpenServiceImpl extends TimelineOpenService {
  constructor(private readonly surroundings: OpenSurroundings) {
    super();
  }

  get amongOpen(): TimelineOpenService {
    return new TimelineOpenServiceImpl({ ...this.surroundings, opensNothing: true });
  }

  openForPersonJid(jid: string, area?: AreaType) {
    return this.openForPerson({ jid: JidHelper.getBareJid(jid) }, area);
  }

  /** Only with the chat address can the user write there, and it is what tells which timelines are open already. */
  async openForPersonId(personId: number, area?: AreaType) {
    const { jid, personId: id } = await this.complete(new TimelineQuickFilter({ personId }));
    return this.openForPerson({ jid, personId: id }, area);
  }

  openForRoom(jid: string, area?: AreaType) {
    const showJoinLeaveMessages = this.surroundings.showJoinLeaveMessages?.value;
    const filter = new TimelineQuickFilter({
      jid: JidHelper.getBareJid(jid),
      groupChat: true,
      showJoinLeaveMessages,
    });
    const open = this.getRoomTimelineForJid(jid);
    return this.focusOr(open, () => this.openTimelineWithSettings(this.createSettings('Room', filter), area));
  }

  openMyTimeline = () => this.openOwn('My');
  openMyChatTimeline = () => this.openOwn('Chat');
  openMyCallsTimeline = () => this.openOwn('Calls');

  openCallsTimeline(phoneNumber?: string) {
    return this.openCalls({}, phoneNumber);
  }

  openCallsForRouteId(routeId: number) {
    return this.openCalls({ routeIds: [routeId] });
  }

  openCallsForContact(contactId: number) {
    return this.openCalls({ resolvedContactIds: [contactId] });
  }

  openCallsForDevice(deviceId?: number) {
    const callsFilter = this.defaultCalls().with({ deviceId, voipCallStatus: 'VoiceBox' });
    return this.openTimelineWithSettings({
      ...callsTimelineSettings(callsFilter),
      hideFilterButton: true,
      titleDeviceId: deviceId,
    });
  }

  async openTimelineWithSettings(settings: TimelineSettings, area: AreaType = 'Center') {
    const { layout, otherWindows, opensNothing } = this.surroundings;
    if (otherWindows) {
      await otherWindows.openTimelineWithSettings({ ...settings });
      return undefined;
    }
    const open = this.openTimelines().find(
      (app) => app.createdInArea === area && isSameTimeline(app.appSettings(), settings),
    );
    return this.focusOr(open, async () => {
      if (opensNothing) return undefined;
      const id = `timeline-${IdGenerator.createId()}`;
      return layout.openApp(area, id, timelineApp, settings);
    });
  }

  createSettings(timelineType: TimelineType, filter: TimelineQuickFilter): TimelineSettings {
    return createTimelineSettings(timelineType, filter);
  }

  getPersonTimelineForJid(jid: string) {
    return this.find('OneOnOne', (filter) => JidHelper.bareJidEquals(filter.jid, jid));
  }

  getRoomTimelineForJid(jid: string) {
    return this.find('Room', (filter) => JidHelper.bareJidEquals(filter.jid, jid));
  }

  private async complete(filter: TimelineQuickFilter): Promise<TimelineQuickFilter> {
    const { cards } = this.surroundings;
    const known = completeFromCache(filter, cards);
    if (!cards || !isIncomplete(known)) return known;
    try {
      return withCard(known, await cards.getVcard(longestWait, known.personId, known.jid));
    } catch (error) {
      log.reason('No business card for a person', error)();
      return known;
    }
  }

  private openForPerson(person: { jid?: string; personId?: number }, area?: AreaType) {
    const open = this.find(
      'OneOnOne',
      ({ jid, personId }) =>
        JidHelper.bareJidEquals(jid, person.jid) || (!!personId && personId === person.personId),
    );
    const settings = this.createSettings('OneOnOne', new TimelineQuickFilter(person));
    return this.focusOr(open, () => this.openTimelineWithSettings(settings, area));
  }

  private openOwn(timeline: OwnTimeline) {
    const ownActive = this.surroundings.ownCallsActive?.value ?? false;
    return this.openTimelineWithSettings(ownTimelineSettings(timeline, ownActive));
  }

  private openCalls(conditions: CallConditions, searchTerm?: string) {
    return this.openTimelineWithSettings(
      callsTimelineSettings(this.defaultCalls().with(conditions), searchTerm),
    );
  }

  private defaultCalls(): TimelineFilter {
    return TimelineFilter.createDefaultFilter(this.surroundings.hasRight);
  }

  private openTimelines(): readonly TimelineAppRef[] {
    return this.surroundings.layout.getAppRefsByType(timelineApp);
  }

  private find(type: TimelineType, matches: (filter: TimelineQuickFilter) => boolean) {
    return this.openTimelines().find((app) => {
      const settings = app.appSettings();
      return settings.timelineType === type && matches(filterOf(settings));
    });
  }

  private async focusOr(
    open: TimelineAppRef | undefined,
    create: () => Promise<TimelineAppRef | undefined>,
  ): Promise<TimelineAppRef | undefined> {
    open?.focus();
    return open ?? create();
  }
}
