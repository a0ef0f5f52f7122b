import { computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, of, switchMap, timer } from 'rxjs';
import { ApiClientService } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import type { Route } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { isFaxLine, quietLines } from '#features/settings/shared/quiet-lines';
import { type RedirectType, redirectOf } from '#features/settings/shared/redirects';
import { EqualityHelper } from '#foundation/contract/equality';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { type PersonPresence, PresenceService } from '../contract/presence';

/** What happens to a call for the user now; each has a sentence of its own, which begins with "people.reach.". */
export type Reachability =
  | 'NoConnection'
  | 'Redirected'
  | 'VoiceMail'
  | 'Partly'
  | 'Silent'
  | 'PartlySilent'
  | 'Busy'
  | 'NoPhone'
  | 'Rings';

interface Reach {
  readonly state: Reachability;
  /** Where calls go. */
  readonly to?: string;
}

interface ReachSurroundings {
  readonly connected: boolean;
  readonly hasPhones: boolean;
  /** With the user's own lines, as soon as they are known. */
  readonly telephony?: Data<VoipSettingsInfoResponse>;
}

/** Nothing as long as the server has not told, and for those who have no phone. */
export function reachabilityOf(
  me: PersonPresence | undefined,
  { connected, hasPhones, telephony }: ReachSurroundings,
): Reach | undefined {
  if (!connected) return { state: 'NoConnection' };
  const phone = me?.phoneStatus;
  if (!phone) return undefined;
  const lines = (telephony?.routeSettings ?? []).flatMap((line) =>
    line.route && !isFaxLine(line, telephony!) ? line.route : [],
  );
  if (phone.redirected) {
    // What goes nowhere else can only go to the voice mail.
    const to = phone.redirectedToNumber;
    return redirectedBy(lines, 'Immediate') ?? { state: to ? 'Redirected' : 'VoiceMail', to };
  }
  if (!phone.online) return hasPhones ? { state: 'NoPhone' } : undefined;
  const quiet = quietLines(telephony ?? phone);
  if (quiet === 'All' || phone.busyUntil) return { state: 'Silent' };
  if (!phone.talking || !phone.busyWhileTalking)
    return { state: quiet === 'Some' ? 'PartlySilent' : 'Rings' };
  return redirectedBy(lines, 'Busy') ?? { state: 'Busy' };
}

/** Where the lines pass their calls on to, if they do; some keep those of colleagues, or those from outside. */
function redirectedBy(lines: readonly Data<Route>[], type: RedirectType): Reach | undefined {
  const targets = lines.map((line) => redirectOf(line as Route, type));
  const [target] = targets.filter(({ to }) => to !== 'Nobody');
  if (!target) return undefined;
  const isWhole =
    targets.every((other) => EqualityHelper.equals(other, target)) &&
    lines.every((line) => line.redirectInternalCalls && line.redirectExternalCalls);
  if (!isWhole) return { state: 'Partly' };
  return { state: target.to === 'Number' ? 'Redirected' : 'VoiceMail', to: target.number };
}

/** Most connections are back by then. */
const breakMsecs = 3000;

/** The one answer to "Am I reachable?", for the top bar, the status menu and the settings. Runs where `inject` works. */
export function injectReachability() {
  const api = inject(ApiClientService);
  const isLost = () => {
    const since = api.onConnectionStatus.value?.lastOnlineDateTime || Date.now();
    return timer(new Date(since + breakMsecs)).pipe(map(() => false));
  };
  const connected = toSignal(
    api.onConnectionReady.observe().pipe(switchMap((ready) => (ready ? of(true) : isLost()))),
    { initialValue: true },
  );
  const me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
  const devices = dataEventToSignal(inject(CallControlSettingsService).availableCallDeviceSettings);
  const telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  const reach = computed(() => {
    const hasPhones = !!devices()?.sipPhones.length;
    return reachabilityOf(me(), { connected: connected(), hasPhones, telephony: telephony() });
  });
  return { state: computed(() => reach()?.state), redirectedTo: computed(() => reach()?.to) };
}
