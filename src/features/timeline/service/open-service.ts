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

  openForPersonJid(jid: string, area?: AreaType, conferenceId?: string) {
    return this.openForPerson({ jid: JidHelper.getBareJid(jid) }, area, conferenceId);
  }

  /** Only with the chat address can the user write there, and it is what tells which timelines are open already. */
  async openForPersonId(personId: number, area?: AreaType) {
    const { jid, personId: id } = await this.complete(new TimelineQuickFilter({ personId }));
    return this.openForPerson({ jid, personId: id }, area);
  }

  openForRoom(jid: string, area?: AreaType, conferenceId?: string) {
    const showJoinLeaveMessages = this.surroundings.showJoinLeaveMessages?.value;
    const filter = new TimelineQuickFilter({
      jid: JidHelper.getBareJid(jid),
      groupChat: true,
      showJoinLeaveMessages,
    });
    return this.open({ ...this.createSettings('Room', filter), conferenceId }, area, isRoom(jid));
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

  openTimelineWithSettings(settings: TimelineSettings, area: AreaType = 'Center') {
    return this.open(settings, area, (open, inArea) => inArea === area && isSameTimeline(open, settings));
  }

  createSettings(timelineType: TimelineType, filter: TimelineQuickFilter): TimelineSettings {
    return createTimelineSettings(timelineType, filter);
  }

  getPersonTimelineForJid(jid: string) {
    return this.find(isPerson({ jid }));
  }

  getRoomTimelineForJid(jid: string) {
    return this.find(isRoom(jid));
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

  private openForPerson(person: Person, area?: AreaType, conferenceId?: string) {
    const settings = this.createSettings('OneOnOne', new TimelineQuickFilter(person));
    return this.open({ ...settings, conferenceId }, area, isPerson(person));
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

  private async open(settings: TimelineSettings, area: AreaType = 'Center', isSame: IsSame) {
    const { layout, otherWindows, opensNothing } = this.surroundings;
    if (otherWindows) {
      await otherWindows.openTimelineWithSettings({ ...settings });
      return undefined;
    }
    if (opensNothing) {
      const open = this.find(isSame);
      open?.focus();
      return open;
    }
    return layout.openOrFocus(area, `timeline-${IdGenerator.createId()}`, timelineApp, settings, isSame);
  }

  private find(isSame: IsSame): TimelineAppRef | undefined {
    const open = this.surroundings.layout.getAppRefsByType(timelineApp);
    return open.find((app) => isSame(app.appSettings(), app.createdInArea));
  }
}

type IsSame = (open: TimelineSettings, area: AreaType) => boolean;
type Person = { readonly jid?: string; readonly personId?: number };

/** In any area, and whatever else the user has chosen to see there. */
const isRoom =
  (jid: string): IsSame =>
  (open) =>
    open.timelineType === 'Room' && JidHelper.bareJidEquals(filterOf(open).jid, jid);

const isPerson =
  (person: Person): IsSame =>
  (open) => {
    const { jid, personId } = filterOf(open);
    const isMeant = JidHelper.bareJidEquals(jid, person.jid) || (!!personId && personId === person.personId);
    return open.timelineType === 'OneOnOne' && isMeant;
  };
