import { computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, of, switchMap, timer } from 'rxjs';
import { ApiClientService } from '#api/contract/api-client';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { type PersonPresence, PresenceService } from '../contract/presence';

/** What happens to a call for the user now; each has a sentence of its own, which begins with "people.reach.". */
export type Reachability =
  'NoConnection' | 'Redirected' | 'VoiceMail' | 'Silent' | 'Busy' | 'NoPhone' | 'Rings';

/** Nothing as long as the server has not told, and for those who have no phone. */
export function reachabilityOf(
  me: PersonPresence | undefined,
  { connected, hasPhones }: { readonly connected: boolean; readonly hasPhones: boolean },
): Reachability | undefined {
  if (!connected) return 'NoConnection';
  const phone = me?.phoneStatus;
  if (!phone) return undefined;
  // What goes nowhere else can only go to the voice mail.
  if (phone.redirected) return phone.redirectedToNumber ? 'Redirected' : 'VoiceMail';
  if (!phone.online) return hasPhones ? 'NoPhone' : undefined;
  if (phone.dnd) return 'Silent';
  return phone.talking && phone.busyWhileTalking ? 'Busy' : 'Rings';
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
  return {
    state: computed(() =>
      reachabilityOf(me(), { connected: connected(), hasPhones: !!devices()?.sipPhones.length }),
    ),
    redirectedTo: computed(() => me()?.phoneStatus?.redirectedToNumber),
  };
}
