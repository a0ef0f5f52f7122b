import { CallParty } from '#api/messages/call-signals';
import { VoipCallRecentStatsRequest, VoipCallRecentStatsResponse } from '#api/messages/call-statistics';
import type { Clock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';
import type { DeskPhones } from '../calls/desk-phones';
import type { CallEngine } from '../calls/engine';
import { phoneId, supportLineId } from '../company/ids';
import { agents, type PersonData } from '../company/people';
import type { EntityStore } from '../entities/store';
import type { CallHistory } from '../history/history';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import { type CountedCall, countCall } from './counted-call';
import { addDashboards, addLiveStatistics, addToHistory, sampleDays } from './sample';
import { countCalls } from './statistics';

const second = 1000;

/** Counts the calls of lines and people, and can let customers call all day. */
export class CallCenter {
  readonly calls: CountedCall[];
  /** Whom customers call, one line after the other. */
  readonly lines: { readonly number: string; readonly agents: readonly PersonData[] }[] = [
    { number: '200', agents },
  ];
  private readonly counted = new EventDispatcher<CountedCall>();

  constructor(
    company: EntityStore,
    private readonly engine: CallEngine,
    private readonly phones: DeskPhones,
    private readonly clock: Clock,
    history: CallHistory,
  ) {
    this.calls = sampleDays(clock.now());
    addToHistory(history, engine.directory, this.calls);
    addDashboards(company);
    addLiveStatistics(company, clock.now());
    engine.onEnd.on((call) => {
      const ended = countCall(call);
      if (!ended) return;
      this.calls.push(ended);
      this.counted.trigger(ended);
    });
  }

  readonly recentStats: Handler = (request, exchange) => {
    if (!(request instanceof VoipCallRecentStatsRequest))
      throw new Refusal('INVALID_QUERY', 'Say what to count.');
    requireLogin(exchange.asker);
    const watched = exchange.remember(() => {
      const counters = new Map<string, () => VoipCallRecentStatsResponse>();
      exchange.onEnd(
        this.counted.on(({ routeId, initialRouteId, agentId }) => {
          const ids = [routeId, initialRouteId, agentId].map(String);
          for (const [key, count] of counters) if (ids.includes(key.split(' ')[1]!)) exchange.answer(count());
        }),
      );
      return counters;
    });
    const added: string[] = [];
    for (const { kind, id } of idsOf(request, 'subscribeTo')) {
      const key = `${kind} ${id}`;
      added.push(key);
      watched.set(key, () => this.count(kind, id, request));
    }
    for (const { kind, id } of idsOf(request, 'unsubscribeFrom')) watched.delete(`${kind} ${id}`);
    return added.map((key) => watched.get(key)!());
  };

  /** Customers who call one after the other, and agents who answer when they are free. */
  open(secondsBetweenCalls: number): void {
    const next = (count: number) => {
      const number = `+49 40 66969 ${300 + (count % 90)}`;
      const party = this.engine.directory.find(number)?.party ?? CallParty.of({ preferredNumber: number });
      const customer = this.phones.outside(party);
      const { number: line, agents: team } = this.lines[count % this.lines.length]!;
      customer.dial(line);
      this.clock.after((8 + (count % 5) * 9) * second, () => {
        const free = team.filter(({ id }) => !this.engine.legsOf(id).some(({ state }) => state === 'open'));
        const agent = free[count % (free.length || 1)];
        if (agent) this.phones.of(agent.id, phoneId(agent)).answer(1);
      });
      this.clock.after((60 + (count % 7) * 20) * second, () => customer.hangUp());
      this.clock.after(secondsBetweenCalls * second, () => next(count + 1));
    };
    next(0);
  }

  private count(kind: Kind, id: number, request: VoipCallRecentStatsRequest): VoipCallRecentStatsResponse {
    const { fromStartDateTime: from, toStartDateTime: to, customCallCounts = [] } = request;
    const line = request.lastTargetRouteId || request.initialTargetRouteId || supportLineId;
    const isOn = ({ routeId, initialRouteId = routeId }: CountedCall, wanted: number, initially: boolean) =>
      wanted === (initially ? initialRouteId : routeId);
    const own =
      kind === 'LastInternalTalkingPerson'
        ? this.calls
            .filter((call) => call.agentId === id && isOn(call, line, !request.lastTargetRouteId))
            .map((call) => ({ ...call, voiceMs: call.agentVoiceMs ?? call.voiceMs }))
        : this.calls.filter((call) => isOn(call, id, kind === 'InitialTargetRoute'));
    const now = this.clock.now();
    const stats = countCalls(id, own, { from, to }, now, customCallCounts);
    return VoipCallRecentStatsResponse.of({ now, statsById: new Map([[id, stats]]) });
  }
}

const kinds = ['InitialTargetRoute', 'LastTargetRoute', 'LastInternalTalkingPerson'] as const;
type Kind = (typeof kinds)[number];

const idsOf = (request: VoipCallRecentStatsRequest, verb: 'subscribeTo' | 'unsubscribeFrom') =>
  kinds.flatMap((kind) => (request[`${verb}${kind}`] ?? []).flatMap((id) => (id ? { kind, id } : [])));
