import { distinctUntilChanged, EMPTY, filter, map, type Observable, throwError, timeout } from 'rxjs';
import type { CallClientService } from '#api/clients/functions';
import type { LoginService } from '#api/contract/login';
import type { ActiveCall, Data } from '#api/contract/messages';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type {
  CallStatsSample,
  WebRtcCallControllerService,
  WebRtcCallInfo,
} from '#features/webrtc/contract/webrtc';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import {
  DataEventDispatcher,
  EventDispatcher,
  type IDataEvent,
  type Remover,
  readingPaceMsecs,
} from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { CallControlSettingsService } from '../contract/call-control-settings';
import type { Call, CallList, ParticipantDisplay } from '../contract/call-model';
import { callHasCallId, callListComparison, findCall } from '../model/call';
import { KnownNames } from '../model/known-names';
import { type FindNumberOwner, localResolve, type Viewer } from '../model/party';
import { type AutoAnswer, ownDevice } from '../rules/own-device';
import { isCallVisible } from '../rules/visibility';
import type { PartyPresenter } from '../shared/names-of-parties';
import { buildActiveCallList, type CallSources } from './build-calls';
import { callCloseDelayMsecs, isExpired, withClosedCalls } from './closed-calls';
import { describeLeg } from './legs';
import { isSameCall, PvxActiveCallsService, type ServerCallList } from './pvx-active-calls-service';
import { Ringing, type RingingSurroundings, ringingState } from './ringing';
import { unionOfCalls } from './union';

export interface CallListsOptions {
  readonly clock: Clock;
  readonly login: Pick<LoginService, 'user'>;
  readonly client: CallClientService;
  readonly controller: WebRtcCallControllerService;
  readonly settings: CallControlSettingsService;
  readonly voipSettings: IDataEvent<Data<VoipSettingsInfoResponse>>;
  readonly autoAnswer: () => AutoAnswer;
  readonly findNumberOwner?: FindNumberOwner;
  readonly presentParty?: PartyPresenter;
  /** How persons, companies and lines are called. */
  readonly displays?: Pick<EntityDisplayService, 'get' | 'onUpdateByType'>;
  readonly ringing: RingingSurroundings;
  /** The ids of the calls in which the user is muted, on whichever device. */
  readonly muted?: IDataEvent<readonly string[]>;
}

/** After a new start, a server may need a moment to find its calls again. */
const recoveryMsecs = 5000;

const log = getLogger('CallLists');

type Name = 'ownGroupCalls' | 'ownActiveCalls' | 'allCalls';

/** Brings together what the server and this client know of running calls. */
export class CallLists {
  readonly ownGroupCalls = new DataEventDispatcher<CallList>();
  readonly ownActiveCalls = new DataEventDispatcher<CallList>();
  /** The server sends this list only while somebody looks at it. */
  readonly allCalls = new DataEventDispatcher<CallList>(undefined, {
    registerCallback: () => this.registerAllCallsCallback(true),
    unregisterCallback: (handlers) => this.registerAllCallsCallback(handlers > 0),
  });
  readonly anyCalls = new DataEventDispatcher<CallList>(undefined, {
    registerCallback: () => this.updateAnyCalls(),
  });
  readonly currentWebRtcCall = new DataEventDispatcher<Call | undefined>();
  readonly heldWebRtcCall = new DataEventDispatcher<Call | undefined>();

  readonly ringing: Ringing;
  private readonly server: PvxActiveCallsService;
  private readonly names?: KnownNames;
  private readonly silenced = new Set<string>();
  /** The other tabs of this browser ring for the same calls. Older phones have none. */
  private readonly tabs =
    'BroadcastChannel' in globalThis ? new BroadcastChannel('silenced calls') : undefined;
  private waiting: readonly string[] = [];
  private readonly removers: Remover[];
  private ownList?: ServerCallList;
  private allList?: ServerCallList;
  private unknown: ServerCallList['calls'] = [];
  private stopAll?: Remover;
  private readonly allNews = new EventDispatcher();
  private stopTimer?: Remover;
  private knownCalls: CallSources['known'] = new WeakMap();

  constructor(private readonly options: CallListsOptions) {
    const { client, clock, controller, settings, voipSettings, login } = options;
    this.ringing = new Ringing(options.ringing);
    this.server = new PvxActiveCallsService(client, clock);
    const update = () => this.update();
    this.tabs?.addEventListener('message', ({ data }: MessageEvent<string>) => this.ringUnheard(data));
    this.names = options.displays && new KnownNames(options.displays, update);
    this.removers = [
      // The user's own calls come on a list of their own, at once.
      this.allNews.rateLimited(readingPaceMsecs, () => this.updateAllCalls()),
      // Always, as the user's phones have to ring whatever is on the screen.
      this.server.registerCalls(true, (list) => {
        this.ownList = list;
        if (list.vanished.some((record) => this.legsOf(record).length))
          clock.after(recoveryMsecs, () => this.endUnknown(list.vanished));
        this.updateOwnPvxCalls();
      }),
      controller.calls.on(() => {
        this.endUnknown();
        this.updateOwnPvxCalls();
      }),
      controller.registeredDeviceIds.on(() => this.updateOwnPvxCalls()),
      settings.callDeviceSettings.on(update),
      settings.availableCallDeviceSettings.on(update),
      voipSettings.on(update),
      login.user.on(update),
      ...(options.muted ? [options.muted.on(update)] : []),
    ];
  }

  get viewer(): Viewer {
    const { userPersonId = 0, userVisibleGroupIds } = this.options.login.user.value ?? {};
    return { personId: userPersonId, groupIds: new Set(userVisibleGroupIds) };
  }

  activeCallById(id: string): Call | undefined {
    return findCall([this.ownActiveCalls, this.ownGroupCalls, this.allCalls], id);
  }

  /** Also for everybody else. */
  isOver({ callId }: Call): boolean {
    return findCall([this.ownGroupCalls, this.allCalls], callId)?.status === 'Closed';
  }

  observeOwnGroupCallById(id: string): Observable<Call | undefined> {
    return this.ownGroupCalls
      .observe()
      .pipe(map(({ calls }) => calls.find((call) => callHasCallId(call, id))));
  }

  observeCallStatistics(id: string, timeoutMsecs = 0): Observable<CallStatsSample> {
    const isMeant = ({ callId }: CallStatsSample) => {
      const call = this.activeCallById(id);
      return !!call && callHasCallId(call, callId);
    };
    const samples = this.options.controller.onCallStats.observe().pipe(filter(isMeant));
    return timeoutMsecs > 0 ? samples.pipe(timeout({ first: timeoutMsecs, with: () => EMPTY })) : samples;
  }

  monitorCalls(routeIds: readonly number[], includeInitialCallee: boolean): Observable<CallList> {
    if (!routeIds.length) return throwError(() => new Error('No route ids given'));
    const ids = new Set<unknown>(routeIds.filter(EqualityHelper.isValidNumberId));
    if (!ids.size) return throwError(() => new Error('Invalid route ids given'));
    const isOn = (party: ParticipantDisplay | undefined) => ids.has(party?.routeId);
    const concerns = ({ caller, callee }: Call) =>
      isOn(caller) || isOn(callee) || (includeInitialCallee && isOn(callee?.initialCallee));
    return this.allCalls.observe().pipe(
      // Before the server has told any, nobody knows that there are none.
      filter(({ serverTime }) => serverTime > 0),
      map((list) => ({ ...list, calls: list.calls.filter(concerns) })),
      distinctUntilChanged((a, b) => EqualityHelper.primitiveArrayEquals(a.calls, b.calls)),
    );
  }

  /** Goes on ringing, unheard. */
  silence({ callId }: Call): void {
    this.tabs?.postMessage(callId);
    this.ringUnheard(callId);
  }

  private ringUnheard(callId: string): void {
    this.silenced.add(callId);
    this.update();
  }

  /** For open calls that are news again. */
  ringForWaiting(callIds: readonly string[]): void {
    if (EqualityHelper.primitiveArrayEquals(callIds, this.waiting)) return;
    this.waiting = callIds;
    this.ring(this.ownGroupCalls.value?.calls ?? []);
  }

  private ring(calls: readonly Call[]): void {
    const { calls: legs, registeredDeviceIds } = this.options.controller;
    const state = ringingState(calls, legs.value ?? [], this.viewer, registeredDeviceIds.value ?? []);
    const back = calls.filter(({ callId, status }) => status === 'Open' && this.waiting.includes(callId));
    this.ringing.update(state, back);
  }

  /** After a change of anything but the calls, which can make each of them look different. */
  update(): void {
    this.knownCalls = new WeakMap();
    this.updateOwnPvxCalls();
    this.updateAllCalls();
  }

  destroy(): void {
    this.tabs?.close();
    this.ringing.stop();
    this.names?.destroy();
    for (const remove of [...this.removers, this.stopAll, this.stopTimer]) remove?.();
  }

  private legsOf(record: Data<ActiveCall>): readonly WebRtcCallInfo[] {
    const { value: legs = [] } = this.options.controller.calls;
    return legs.filter(({ callId, terminated }) => !terminated && isSameCall(record, callId));
  }

  /** Calls that the server has forgotten are over. Two who still hear each other can go on without it. */
  private endUnknown(more: ServerCallList['calls'] = []): void {
    const isKnown = ({ callId }: Data<ActiveCall>) =>
      this.ownList?.calls.some((record) => isSameCall(record, callId));
    this.unknown = [...this.unknown, ...more].filter((call) => this.legsOf(call).length && !isKnown(call));
    for (const { webrtcCallId, dataChannelOpen } of this.unknown.flatMap((call) => this.legsOf(call))) {
      if (dataChannelOpen) continue;
      this.options.controller
        .hangup(webrtcCallId, 'The server has forgotten the call')
        .catch((error) => log.d('It had', error)());
    }
  }

  private updateAllCalls(): void {
    if (this.stopAll) this.publish('allCalls', this.build(this.allList, 'allCalls'), this.allList);
  }

  private updateOwnPvxCalls(): void {
    const calls = this.build(this.ownList, 'ownGroupCalls');
    this.publish('ownGroupCalls', calls, this.ownList);
    this.ring(calls);

    const shown = new Set(this.ownActiveCalls.value?.calls.map(({ callId }) => callId));
    // What others of the group have finished was never the user's own; what the user has begun is, however soon it was refused.
    const isOwn = (call: Call) =>
      isCallVisible(call, this.viewer, { onlyOwn: true }) &&
      (call.status !== 'Closed' || shown.has(call.callId) || !!call.caller?.me);
    this.publish('ownActiveCalls', calls.filter(isOwn), this.ownList);

    const own = this.ownActiveCalls.value?.calls ?? [];
    this.currentWebRtcCall.triggerIfChanged(own.find((call) => call.isActiveWebRtcCall));
    this.heldWebRtcCall.triggerIfChanged(own.find((call) => call.isWebRtcCall && call.localHold));
    const running = new Set(calls.map(({ callId }) => callId));
    for (const id of this.silenced) if (!running.has(id)) this.silenced.delete(id);
  }

  private build(list: ServerCallList | undefined, name: Name): readonly Call[] {
    const { controller, settings, voipSettings, autoAnswer } = this.options;
    const dialoutIds = voipSettings.value?.activeRouteDialoutDeviceIds ?? [];
    return buildActiveCallList({
      list,
      legs: (controller.calls.value ?? []).map((info) => describeLeg(controller, info)),
      viewer: this.viewer,
      device: ownDevice(
        settings.callDeviceSettings.value,
        dialoutIds.filter(EqualityHelper.isValidNumberId),
        autoAnswer(),
      ),
      available: settings.availableCallDeviceSettings.value,
      silenced: this.silenced,
      muted: this.options.muted?.value ?? [],
      serverTimeDelta: list ? list.localTime - list.serverTime : 0,
      previous: this[name].value?.calls ?? [],
      known: this.knownCalls,
      ...this.surroundings(),
    });
  }

  private surroundings(): Pick<CallSources, 'now' | 'resolve'> {
    const { clock, findNumberOwner, presentParty } = this.options;
    return {
      now: clock.now(),
      resolve: (party) => {
        const named = party && (this.names?.addTo(party) ?? party);
        const known = localResolve(named, findNumberOwner, () => this.update());
        return known && (presentParty?.(known) ?? known);
      },
    };
  }

  private publish(name: Name, running: readonly Call[], source: ServerCallList | undefined): void {
    const event = this[name];
    const { clock, controller } = this.options;
    const shown = event.value?.calls ?? [];
    const calls = withClosedCalls(running, shown, controller.calls.value ?? [], this.surroundings());
    const { serverTime = 0, localTime = clock.now() } = source ?? {};
    const list = { serverTime, localTime, calls };
    // That there are none is news to whoever didn't know.
    const isFirst = !event.value?.serverTime && !!serverTime;
    if (isFirst || !event.triggered || !callListComparison.similar(event.value, list)) {
      event.trigger(list);
      this.updateAnyCalls();
    }
    this.setClosedCallTimer();
  }

  private updateAnyCalls(): void {
    if (!this.anyCalls.handlerCount) return;
    const lists = [this.allCalls, this.ownGroupCalls, this.ownActiveCalls].map(({ value }) => value);
    const union = unionOfCalls(lists, this.options.clock.now());
    if (!callListComparison.similar(this.anyCalls.value, union)) this.anyCalls.trigger(union);
  }

  private registerAllCallsCallback(wanted: boolean): void {
    if (wanted === !!this.stopAll) return;
    if (wanted) {
      this.stopAll = this.server.registerCalls(false, (list) => {
        this.allList = list;
        this.allNews.trigger();
      });
      return;
    }
    this.stopAll?.();
    this.stopAll = this.allList = undefined;
    // Nobody would take away what has ended since.
    this.allCalls.trigger({ serverTime: 0, localTime: this.options.clock.now(), calls: [] });
  }

  /** A call that has ended leaves the lists by itself. */
  private setClosedCallTimer(): void {
    if (this.stopTimer) return;
    const { clock } = this.options;
    const ends = [this.ownGroupCalls, this.ownActiveCalls, this.allCalls]
      .flatMap(({ value }) => value?.calls ?? [])
      .filter((call) => call.endClientTime && !isExpired(call, clock.now()))
      .map(({ endClientTime }) => endClientTime + callCloseDelayMsecs - clock.now());
    if (!ends.length) return;
    this.stopTimer = clock.after(Math.min(...ends), () => {
      this.stopTimer = undefined;
      this.updateOwnPvxCalls();
      this.allNews.trigger();
    });
  }
}
