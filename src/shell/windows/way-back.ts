import { DestroyRef, inject } from '@angular/core';
import { CallControlService } from '#features/calls/contract/calls';
import { EmbeddedInfo } from '#foundation/contract/client';
import { WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { WayBack } from '../areas/back';

/** Whether a place in the browser's history stands for whatever is open; places that are not ours don't know. */
const mark = 'opened';
const opened = () => (history.state as Record<string, unknown> | null)?.[mark];
const stateWith = (value: boolean) => ({ ...history.state, [mark]: value });

/**
 * On a phone, the browser's way back is a gesture or a key that people use all the time. It leads out of what they have
 * opened, as in every app, and only then away from the page.
 */
export function leadBack(): void {
  // The phone's own application has its own key for it, and the page around an embedded one its own history.
  if (!WindowHelper.inWindow('Browser') || EmbeddedInfo.embedded || MobileNativeHelper.mobileNative) return;
  const way = inject(WayBack);
  const { ownActiveCalls } = inject(CallControlService);
  // They would end with the page.
  const phones = () => !!ownActiveCalls.value?.calls.some(({ isWebRtcCall }) => isWebRtcCall);
  const listening = new AbortController();
  // Browsers skip places that came without anybody's touch, so one place has to do for all ways.
  const touch = ({ isTrusted }: Event) => {
    if (isTrusted && !opened()) history.pushState(stateWith(true), '');
  };
  const arrive = () => {
    if (opened() === undefined) history.replaceState(stateWith(false), '');
  };
  const follow = () => {
    // Browsers report a change behind "#" in the address like their way back, but it leads to a new place.
    if (opened() !== false) return arrive();
    if (way.go() || phones()) history.forward();
    else history.back();
  };
  arrive();
  for (const type of ['click', 'keydown']) {
    addEventListener(type, touch, { capture: true, signal: listening.signal });
  }
  addEventListener('popstate', follow, { signal: listening.signal });
  inject(DestroyRef).onDestroy(() => listening.abort());
}
