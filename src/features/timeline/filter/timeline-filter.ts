import type {
  CallbackRequestStatus,
  VoipCallDirectionType,
  VoipCallFilterDirectionType,
  VoipCallPersonalDirectionType,
  VoipCallStatusType,
} from '#api/messages/call-history';
import type { UserRight } from '#api/messages/roles';
import { EqualityHelper } from '#foundation/contract/equality';

export type CallHistoryOrderField = 'starttime' | 'endtime';

type Ids = readonly number[];

type Methods =
  'with' | 'cloneWithoutTime' | 'ofLastWeeks' | 'hasTime' | 'differencesFrom' | 'equalsExceptTime' | 'toJson';
export type CallConditions = Partial<Omit<TimelineFilter, Methods>>;

const timeBounds = ['endTimeStart', 'endTimeEnd', 'startTimeStart', 'startTimeEnd'] as const;
const withoutTime = Object.fromEntries(timeBounds.map((name) => [name, undefined]));

const daysBack = 30;
const startOfLastWeeks = (now: Date) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysBack);

/**
 * Which calls a timeline shows; what is absent lets everything through. A value: a change makes a new one. The order of
 * the fields is that of the JSON form, whose text names what a cache holds.
 */
export class TimelineFilter {
  /** Whose calls. */
  readonly personalDirection?: VoipCallPersonalDirectionType;
  readonly voipCallDirection: VoipCallDirectionType = 'All';
  readonly voipCallStatus: VoipCallStatusType = 'All';
  readonly orderField: CallHistoryOrderField = 'starttime';
  readonly orderDesc: boolean = true;

  readonly endTimeStart?: Date;
  readonly endTimeEnd?: Date;
  readonly startTimeStart?: Date;
  readonly startTimeEnd?: Date;

  readonly withCallRecording?: boolean;
  readonly callbackRequestStatus?: CallbackRequestStatus;
  readonly callbackRequestAssignedTo?: number;
  readonly hideAcceptedByOthers: boolean = false;

  readonly companyId?: number;
  readonly personId?: number;
  readonly agentId?: number;
  readonly groupIds?: Ids;
  readonly groupsIn: VoipCallFilterDirectionType = 'All';
  readonly deviceId?: number;
  readonly deviceIn: VoipCallFilterDirectionType = 'All';
  readonly routeIds?: Ids;
  readonly routesLocationId?: number;
  readonly routesIn: VoipCallFilterDirectionType = 'All';
  readonly personRoutesOnly: boolean = false;
  readonly redirectedByRouteIds?: Ids;

  readonly callJournalWith?: boolean;
  readonly callJournalReferenceCategory?: string;
  readonly callJournalReference?: string;
  readonly callJournalWithoutReference: boolean = false;
  /** Contacts that one of the numbers belongs to. */
  readonly resolvedContactIds?: Ids;

  constructor(conditions: CallConditions = {}) {
    for (const name of Object.keys(this) as (keyof CallConditions)[]) {
      const value = conditions[name];
      if (value !== undefined && value !== null) Object.assign(this, { [name]: value });
    }
  }

  with(conditions: CallConditions): TimelineFilter {
    return new TimelineFilter({ ...this, ...conditions });
  }

  cloneWithoutTime(): TimelineFilter {
    return this.with(withoutTime);
  }

  /** In place of whatever time it names. */
  ofLastWeeks(now = new Date()): TimelineFilter {
    return this.cloneWithoutTime().with({ startTimeStart: startOfLastWeeks(now) });
  }

  get hasTime(): boolean {
    return timeBounds.some((name) => this[name]);
  }

  differencesFrom(other: TimelineFilter): ReadonlySet<keyof CallConditions> {
    const names = Object.keys(this) as (keyof CallConditions)[];
    return new Set(names.filter((name) => !sameCondition(this[name], other[name])));
  }

  equalsExceptTime(other: TimelineFilter | undefined): boolean {
    return !!other && [...this.differencesFrom(other)].every(isTimeBound);
  }

  /** All that the user may read of the last weeks. */
  static createDefaultFilter(hasRight: (right: UserRight) => boolean, now = new Date()): TimelineFilter {
    const personalDirection = hasRight('ReadAllVoipCalls')
      ? 'All'
      : hasRight('ReadCompanyVoipCalls')
        ? 'Company'
        : hasRight('ReadGroupVoipCalls')
          ? 'Groups'
          : 'Mine';
    return new TimelineFilter({ personalDirection, startTimeStart: startOfLastWeeks(now) });
  }

  toJson(): Readonly<Record<string, unknown>> {
    const written = Object.entries(this).filter(([, value]) => value !== undefined);
    return Object.fromEntries(
      written.map(([name, value]) => [name, value instanceof Date ? value.toISOString() : value]),
    );
  }

  static fromJson(json: Readonly<Record<string, unknown>>): TimelineFilter {
    const times = timeBounds.map((name) => [name, json[name] ? new Date(json[name] as string) : undefined]);
    return new TimelineFilter({ ...json, ...Object.fromEntries(times) });
  }
}

const isTimeBound = (name: string) => (timeBounds as readonly string[]).includes(name);

function sameCondition(a: unknown, b: unknown): boolean {
  if (!Array.isArray(a ?? b)) return EqualityHelper.equals(a, b);
  return EqualityHelper.equals(new Set((a ?? []) as Ids), new Set((b ?? []) as Ids));
}
