import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { PickedCall } from '#features/calls/contract/open-active-calls';
import type { VideoLayoutMethod } from '#features/calls/contract/tiles';
import { PromiseHelper } from '#foundation/contract/promises';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';

/** By what the large picture is chosen: what people show, who speaks, or who speaks among those who show something. */
export type FocusSelectionMode = 'ScreenType' | 'Audio' | 'Mixed';

/** How the user wants to see calls, in all windows; which call that is belongs to each window. */
@Injectable({ providedIn: 'root' })
export class ActiveCallControlsService {
  /** The id of a call that was chosen elsewhere; whoever chooses it again wants to see it again. */
  readonly selectedActiveCall = signal<string | undefined>(undefined, { equal: () => false });
  private readonly picked = inject(PickedCall).callId;

  private readonly store = inject(SettingsStoreService);
  readonly callLayoutCalculatorIdentifier = this.setting<VideoLayoutMethod>('layout', 'Grid');
  readonly focusSelectionMode = this.setting<FocusSelectionMode>('focus', 'ScreenType');
  /** The call window goes away after the last call, if a call has opened it. */
  readonly automaticClose = this.setting<boolean>('automaticClose', true);
  readonly hideUserWithoutVideo = this.setting<boolean>('onlyVideo', false);
  /** Where not all have room, those who speak keep a place in sight. */
  readonly preferSpeakers = this.setting<boolean>('preferSpeakers', false);
  /** The own picture stands among the others instead of floating above them. */
  readonly showMyOwnUser = this.setting<boolean>('ownInRow', false);

  /** Developers see what is still being tried. */
  readonly experimentalFeatures = this.setting<boolean>('experimental', false);
  /** Developers see a shared screen beside its owner's camera instead of behind it. */
  readonly splitParticipantsScreenshares = this.setting<boolean>('splitScreens', false);
  /** Developers get the few buttons of phones on every screen. */
  readonly useMobileControlsAlways = this.setting<boolean>('mobileControls', false);

  constructor() {
    inject(DestroyRef).onDestroy(this.picked.on((callId) => this.selectedActiveCall.set(callId)));
  }

  private setting<T>(name: string, defaultValue: T) {
    return this.store.dataEvent<T>({ key: `callScreens.${name}`, storeLocation: 'Local', defaultValue });
  }

  /** For the window that is about to show the call, which may be another one. */
  pick(callId: string): void {
    PromiseHelper.fireAndForget(this.picked.set(callId));
  }
}
