import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  merge,
  type Observable,
  ReplaySubject,
  Subject,
  type Subscription,
  scan,
  share,
  timer,
} from 'rxjs';
import type { VoipSettingsClientService } from '#api/clients/functions';
import { askAgain } from '#api/contract/api-client';
import type { LoginService } from '#api/contract/login';
import type { CallSettingsResponse } from '#api/messages/call-actions';
import { BusyReworkingResponse } from '#api/messages/callbacks';
import { RoutePhoneStatusList } from '#api/messages/phone-status';
import { VoipSettingsInfoRequest, type VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import {
  type ExpectedSettings,
  infoOf,
  type PersonTelephony,
  VoipSettingsInfoService,
} from '../contract/voip-settings';
import { receive, telephonyPerson, withExpected } from './person-telephony';

const log = getLogger('VoipSettingsInfoService');

/** Screens come and go quickly, and the next one often shows the same person. */
const keepMsecs = 1000;
const clockIntervalMsecs = 100;

export class VoipSettingsInfoServiceImpl extends VoipSettingsInfoService {
  readonly voipSettingsInfo = new DataEventDispatcher<VoipSettingsInfoResponse>();
  readonly callSettings = new DataEventDispatcher<CallSettingsResponse>();
  readonly busyReworking = new DataEventDispatcher<BusyReworkingResponse>();
  readonly serverClockDelta = new DataEventDispatcher<number>();
  readonly expected = new DataEventDispatcher<ReadonlyMap<number, ExpectedSettings>>(new Map());

  private readonly measuredDelta = new EventDispatcher<number>();
  /** Changes that the server has made, although it may not have sent the new settings yet. */
  private readonly confirmed = new Subject<{ personId: number; change: ExpectedSettings }>();
  private readonly persons = new Map<number, Observable<PersonTelephony>>();
  private readonly own: Subscription;

  constructor(
    private readonly client: VoipSettingsClientService,
    private readonly login: Pick<LoginService, 'user'>,
    private readonly clock: Clock,
  ) {
    super();
    this.measuredDelta.rateLimited(clockIntervalMsecs, (delta) =>
      this.serverClockDelta.triggerIfChanged(delta),
    );
    this.own = this.observePerson(0)
      .pipe(askAgain((error) => log.reason('The telephony settings cannot be read', error)()))
      .subscribe(({ info, callSettings, busyReworking }) => {
        if (info) this.voipSettingsInfo.triggerIfChanged(info);
        if (callSettings) this.callSettings.triggerIfChanged(callSettings);
        if (busyReworking) this.busyReworking.triggerIfChanged(busyReworking);
      });
  }

  observePerson(personId: number): Observable<PersonTelephony> {
    const id = telephonyPerson(personId, this.login);
    const known = this.persons.get(id);
    if (known) return known;
    const person = this.follow(id);
    this.persons.set(id, person);
    return person;
  }

  observeVoipSettingsInfo(personId: number): Observable<VoipSettingsInfoResponse> {
    return infoOf(this.observePerson(personId));
  }

  async expect(personId: number, change: ExpectedSettings): Promise<void> {
    const id = telephonyPerson(personId, this.login);
    this.publishExpected(id, { ...this.expected.value?.get(id), ...change });
  }

  async settle(personId: number, change: ExpectedSettings, success: boolean): Promise<void> {
    const id = telephonyPerson(personId, this.login);
    if (success) this.confirmed.next({ personId: id, change });
    const left = Object.entries(this.expected.value?.get(id) ?? {}).filter(
      ([field, value]) => change[field as keyof ExpectedSettings] !== value,
    );
    this.publishExpected(id, Object.fromEntries(left));
  }

  destroy(): void {
    this.own.unsubscribe();
  }

  private publishExpected(personId: number, settings: ExpectedSettings): void {
    const others = [...(this.expected.value ?? [])].filter(([id]) => id !== personId);
    this.expected.trigger(new Map(Object.keys(settings).length ? [...others, [personId, settings]] : others));
  }

  private follow(personId: number): Observable<PersonTelephony> {
    const request = VoipSettingsInfoRequest.of({
      personId,
      subscribeForBusyReworking: true,
      subscribeForCallSettings: true,
      subscribeForNotificationSounds: true,
      subscribeForAutomaticCallbackRequests: true,
      statusChanges: true,
    });
    const news = this.client.api.permanentSubscription(() => this.client.observeInfo(request));
    const received = news.pipe(
      map((message) => {
        if (message instanceof BusyReworkingResponse || message instanceof RoutePhoneStatusList) {
          if (message.now > 0) this.measuredDelta.trigger(this.clock.now() - message.now);
        }
        return (person: PersonTelephony) => receive(person, message);
      }),
    );
    const confirmed = this.confirmed.pipe(
      filter((one) => one.personId === personId),
      map(
        ({ change }) =>
          (person: PersonTelephony) =>
            withExpected(person, change),
      ),
    );
    const known = merge(received, confirmed).pipe(
      scan((person, change) => change(person), {} as PersonTelephony),
    );
    return combineLatest([known, this.expected.observe()]).pipe(
      map(([person, expected]) => withExpected(person, expected.get(personId))),
      distinctUntilChanged<PersonTelephony>(EqualityHelper.equals),
      share({ connector: () => new ReplaySubject(1), resetOnRefCountZero: () => timer(keepMsecs) }),
    );
  }
}
