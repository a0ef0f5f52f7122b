import type { ChatDraft } from '#features/chat/contract/draft';
import type { AppRef, AppType } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { TimelineQuickFilter } from './filter';

export type TimelineType = 'Own' | 'OneOnOne' | 'Room' | 'Calls';

/** What a timeline's app shows, in the plain form in which a window keeps it. */
export interface TimelineSettings {
  readonly timelineType: TimelineType;
  /** A `TimelineQuickFilter` in its JSON form. */
  readonly filter: Readonly<Record<string, unknown>>;

  /** The filter that the user chose by its name. */
  readonly namedFilterName?: string;
  readonly hideFilterButton?: boolean;
  /** The voice mail whose messages are shown; names the timeline. */
  readonly titleDeviceId?: number;
  /** The user is not in the room, and enters it only by their own will. */
  readonly chatRoomLeft?: boolean;
  /** As the room was called that is no more. */
  readonly deletedRoom?: string;
  /** Of whose talk this is a part; it closes after that. */
  readonly conferenceId?: string;
  /** The message that waits in the box below. */
  readonly draft?: ChatDraft;
}

/** What others do with an open timeline, by the `instance` of its app. */
export interface TimelineView {
  /** Also to what has to be loaded first. `ChatTimelineEntry.referenceIdFromStableId` makes the id of a message. */
  scrollToReferenceId(referenceId: string): void;
}

export type TimelineAppRef = AppRef<TimelineSettings, TimelineView>;
/** Nothing, when another window shows it. */
type Opened = Promise<TimelineAppRef | undefined>;

/** Opens timelines, or brings forward the one that is open already. */
export abstract class TimelineOpenService {
  /** With a conference, only for as long as that lasts, unless it is open already. */
  abstract openForPersonJid(jid: string, area?: AreaType, conferenceId?: string): Opened;
  abstract openForPersonId(personId: number, area?: AreaType): Opened;
  abstract openForRoom(jid: string, area?: AreaType, conferenceId?: string): Opened;

  abstract openMyTimeline(): Opened;
  abstract openMyChatTimeline(): Opened;
  abstract openMyCallsTimeline(): Opened;

  /** All calls that the user may see, or those with a number. */
  abstract openCallsTimeline(phoneNumber?: string): Opened;
  abstract openCallsForRouteId(routeId: number): Opened;
  abstract openCallsForContact(contactId: number): Opened;
  /** The messages of a voice mail, or of all. */
  abstract openCallsForDevice(deviceId?: number): Opened;

  abstract openTimelineWithSettings(settings: TimelineSettings, area?: AreaType): Opened;
  abstract createSettings(timelineType: TimelineType, filter: TimelineQuickFilter): TimelineSettings;

  /** The same for what is open already; everything else stays closed. */
  abstract readonly amongOpen: TimelineOpenService;
  abstract getPersonTimelineForJid(jid: string): TimelineAppRef | undefined;
  abstract getRoomTimelineForJid(jid: string): TimelineAppRef | undefined;
}

/** Its name stands in links and saved layouts. */
export const timelineApp: AppType<TimelineSettings, TimelineView> = {
  name: 'Timeline',
  load: () => import('../view/timeline.component').then((file) => file.TimelineComponent),
};
