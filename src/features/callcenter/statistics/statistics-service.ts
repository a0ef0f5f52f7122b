import { type Observable, Subscription } from 'rxjs';
import type { Call } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import type { PresenceService, RoutePresence } from '#features/people/contract/presence';
import { EqualityHelper } from '#foundation/contract/equality';
import {
  DataEventDispatcher,
  EventDispatcher,
  type IDataEvent,
  readingPaceMsecs,
} from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { CcDashboardConfig } from '../model/dashboard-config';
import type { CcConfigItem } from '../model/items';
import { countingItem, routesOfItem } from '../model/routes-of';
import { wholeToday } from '../model/time-window';
import { type AgentState, type AgentStats, agentStateOf, emptyAgentStats } from './agent-stats';
import { resultsOf, serviceCustomCallCounts } from './custom-counts';
import type { RecentVoipCallStatsService } from './recent-stats';
import { currentCallOf, relevantCall } from './relevant-call';
import { countLiveCalls, emptyRouteStats, type RouteStats, routeStateOf } from './route-stats';

export interface StatisticsSources {
  readonly recent: Pick<RecentVoipCallStatsService, 'observe'>;
  readonly presence: Pick<PresenceService, 'observeRoutePresence' | 'observePersonPresence'>;
  readonly calls: Pick<CallControlService, 'monitorCalls'>;
  readonly features: Pick<AccessCheckerService, 'isEnabled'>;
}

/** By the id of the box that shows them. A list stays the same object until something in it is different. */
export interface DashboardStats {
  readonly routes: ReadonlyMap<number, readonly RouteStats[]>;
  readonly agents: ReadonlyMap<number, readonly AgentStats[]>;
  /** Some lines have no figures yet. */
  readonly incomplete: boolean;
}

export interface RunningStatistics {
  readonly stats: IDataEvent<DashboardStats>;
  end(): void;
}

const log = getLogger('CallCenterStatisticsService');

/** A line whose figures are refused does not hide the others for longer. */
const patienceMsecs = 3000;

/** Keeps the figures of a dashboard current, from the start of its display to the end. */
export class CallCenterStatisticsService {
  constructor(private readonly sources: StatisticsSources) {}

  subscribe(config: CcDashboardConfig): RunningStatistics {
    log.i('Subscribe', config.name)();
    return new DashboardStatistics(config, this.sources);
  }
}

type Entries<Value> = Map<string, { readonly itemId: number; readonly value: Value }>;

class DashboardStatistics implements RunningStatistics {
  readonly stats = new DataEventDispatcher<DashboardStats>();
  private readonly routes: Entries<RouteStats> = new Map();
  private readonly agents: Entries<AgentStats> = new Map();
  private readonly changedItems = new Set<number>();
  private readonly linesWithNews = new Set<number>();
  /** For a moment, the dashboard waits for the last of them. */
  private readonly missing = new Set<string>();
  private isPatient = true;
  /** A message often brings news of many people, which are shown together. */
  private readonly news = new EventDispatcher({ triggerMode: 'Collapse' });
  private readonly people = new Map<number, AgentState>();
  private readonly liveCalls = new Map<number, readonly Call[]>();
  private readonly running = new Subscription();

  constructor(
    private readonly config: CcDashboardConfig,
    private readonly sources: StatisticsSources,
  ) {
    this.running.add(this.news.rateLimited(readingPaceMsecs, () => this.publish()));
    const patience = setTimeout(() => {
      this.isPatient = false;
      this.publish();
    }, patienceMsecs);
    this.running.add(() => clearTimeout(patience));
    for (const item of config.items) this.startItem(item);
    // One subscription for each line, however many boxes show it.
    const agentRoutes = config.items.flatMap((item) =>
      item.type === 'Agents' ? routesOfItem(item, config) : [],
    );
    const shown = [...this.routes.values()].map(({ value }) => value.routeId);
    for (const routeId of new Set([...shown, ...agentRoutes])) this.followRoute(routeId);
    this.publish();
  }

  end(): void {
    log.i('Unsubscribe', this.config.name)();
    this.running.unsubscribe();
  }

  private startItem(item: CcConfigItem): void {
    if (item.type === 'Agents' || item.type === 'ActiveCalls' || item.type === 'History') return;
    const counts = serviceCustomCallCounts(this.config, item);
    const initial = item.type === 'Route' && item.initialTargetRoute;
    const query = {
      counted: { by: initial ? 'InitialTargetRoute' : 'LastTargetRoute' },
      window: item.type === 'Route' || item.type === 'Routes' ? item : wholeToday,
      customCounts: Object.values(counts),
    } as const;
    for (const routeId of routesOfItem(item, this.config)) {
      const key = `${item.id} ${routeId}`;
      this.routes.set(key, { itemId: item.id, value: emptyRouteStats(routeId) });
      this.changedItems.add(item.id);
      this.missing.add(key);
      this.follow(`the calls of line ${routeId}`, this.sources.recent.observe(routeId, query), (figures) => {
        this.missing.delete(key);
        this.change(this.routes, key, { figures, counts: resultsOf(figures, counts) });
      });
    }
  }

  private followRoute(routeId: number): void {
    const { presence, calls } = this.sources;
    this.follow(`line ${routeId}`, presence.observeRoutePresence(0, routeId), (route) => {
      this.changeRoute(routeId, { state: routeStateOf(route) });
      this.updateAgents(route);
    });
    const liveCalls = `live calls of line ${routeId}`;
    this.missing.add(liveCalls);
    this.follow(liveCalls, calls.monitorCalls([routeId], true), ({ calls: live }) => {
      this.missing.delete(liveCalls);
      this.liveCalls.set(routeId, live);
      this.linesWithNews.add(routeId);
    });
  }

  private changeRoute(routeId: number, changes: Partial<RouteStats>): void {
    for (const [key, { value }] of this.routes) {
      if (value.routeId === routeId) this.change(this.routes, key, changes);
    }
  }

  private countLiveCalls(routeId: number): void {
    const live = this.liveCalls.get(routeId) ?? [];
    const present = live.filter((call) => relevantCall(call, [routeId], [], false));
    this.changeRoute(routeId, { live: countLiveCalls(present, routeId) });
    for (const [key, { value }] of this.agents) {
      if (value.routeId === routeId)
        this.change(this.agents, key, { call: currentCallOf(live, value.agentId, routeId) });
    }
  }

  /** People are added as they turn up, and stay: their calls of today still count. */
  private updateAgents({ routeId, phoneStatus }: RoutePresence): void {
    const devices = phoneStatus?.routeDeviceStatuses ?? [];
    const agentIds = this.sources.features.isEnabled('RoutePhoneStatusAgentIds')
      ? (phoneStatus?.allAgentIds ?? [])
      : devices.map(({ personId }) => personId);
    const items = this.config.items.filter(
      (item) =>
        (item.type === 'Agents' || item.type === 'Route') &&
        routesOfItem(item, this.config).includes(routeId),
    );
    for (const item of items) {
      for (const agentId of new Set(agentIds)) if (agentId) this.addAgent(item, agentId, routeId);
    }
    for (const [key, { value }] of this.agents) {
      if (value.routeId !== routeId) continue;
      const own = devices.filter(({ personId }) => personId === value.agentId);
      this.change(this.agents, key, { devices: own });
    }
  }

  private addAgent(item: CcConfigItem, agentId: number, routeId: number): void {
    const key = `${item.id} ${routeId} ${agentId}`;
    if (this.agents.has(key)) return;
    const empty = emptyAgentStats(agentId, routeId);
    const state = this.people.get(agentId) ?? empty.state;
    const call = currentCallOf(this.liveCalls.get(routeId) ?? [], agentId, routeId);
    this.agents.set(key, { itemId: item.id, value: { ...empty, state, call } });
    this.changedItems.add(item.id);
    this.followPerson(agentId);
    if (item.type !== 'Agents') return;
    const counting = countingItem(routeId, this.config);
    const query = {
      counted: { by: 'Person', routeId, initial: !!counting?.initialTargetRoute },
      window: counting ?? wholeToday,
      customCounts: [],
    } as const;
    this.follow(`the calls of person ${agentId}`, this.sources.recent.observe(agentId, query), (figures) =>
      this.change(this.agents, key, { figures }),
    );
  }

  private followPerson(agentId: number): void {
    if (this.people.has(agentId)) return;
    this.people.set(agentId, emptyAgentStats(agentId, 0).state);
    const person = this.sources.presence.observePersonPresence(undefined, agentId, 0);
    this.follow(`person ${agentId}`, person, (presence) => {
      const state = agentStateOf(presence);
      this.people.set(agentId, state);
      for (const [key, { value }] of this.agents) {
        if (value.agentId === agentId) this.change(this.agents, key, { state });
      }
    });
  }

  private follow<T>(what: string, source: Observable<T>, next: (value: T) => void): void {
    const observer = {
      next: (value: T) => {
        next(value);
        this.news.trigger();
      },
      error: (error: unknown) => log.reason(`Observe ${what}`, error)(),
    };
    this.running.add(source.subscribe(observer));
  }

  private change<Value>(entries: Entries<Value>, key: string, changes: Partial<Value>): void {
    const entry = entries.get(key);
    if (!entry) return;
    const isSame = (Object.keys(changes) as (keyof Value)[]).every((field) =>
      EqualityHelper.equals(changes[field], entry.value[field]),
    );
    if (isSame) return;
    entries.set(key, { ...entry, value: { ...entry.value, ...changes } });
    this.changedItems.add(entry.itemId);
  }

  private publish(): void {
    const incomplete = this.missing.size > 0;
    if (incomplete && this.isPatient) return;
    for (const routeId of this.linesWithNews) this.countLiveCalls(routeId);
    this.linesWithNews.clear();
    if (!this.changedItems.size && this.stats.value?.incomplete === incomplete) return;
    const changed = new Set(this.changedItems);
    this.changedItems.clear();
    const { routes = [], agents = [] } = this.stats.value ?? {};
    this.stats.trigger({
      routes: new Map([...routes, ...listsOf(this.routes, changed)]),
      agents: new Map([...agents, ...listsOf(this.agents, changed)]),
      incomplete,
    });
  }
}

function listsOf<Value>(entries: Entries<Value>, itemIds: ReadonlySet<number>): Map<number, Value[]> {
  const lists = new Map<number, Value[]>();
  for (const { itemId, value } of entries.values()) {
    if (itemIds.has(itemId)) {
      const list = lists.get(itemId);
      if (list) list.push(value);
      else lists.set(itemId, [value]);
    }
  }
  return lists;
}
