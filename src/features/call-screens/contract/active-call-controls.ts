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
  readonly callLayoutCalculatorIdentifier = this.store.dataEvent<VideoLayoutMethod>({
    key: 'callScreens.layout',
    storeLocation: 'Local',
    defaultValue: 'Grid',
  });
  readonly focusSelectionMode = this.store.dataEvent<FocusSelectionMode>({
    key: 'callScreens.focus',
    storeLocation: 'Local',
    defaultValue: 'ScreenType',
  });
  /** The call window goes away after the last call, if a call has opened it. */
  readonly automaticClose = this.store.dataEvent<boolean>({
    key: 'callScreens.automaticClose',
    storeLocation: 'Local',
    defaultValue: true,
  });
  readonly hideUserWithoutVideo = this.store.dataEvent<boolean>({
    key: 'callScreens.onlyVideo',
    storeLocation: 'Local',
    defaultValue: false,
  });
  /** Where not all have room, those who speak keep a place in sight. */
  readonly preferSpeakers = this.store.dataEvent<boolean>({
    key: 'callScreens.preferSpeakers',
    storeLocation: 'Local',
    defaultValue: false,
  });
  /** The own picture stands among the others instead of floating above them. */
  readonly showMyOwnUser = this.store.dataEvent<boolean>({
    key: 'callScreens.ownInRow',
    storeLocation: 'Local',
    defaultValue: false,
  });

  /** Developers see what is still being tried. */
  readonly experimentalFeatures = this.store.dataEvent<boolean>({
    key: 'callScreens.experimental',
    storeLocation: 'Local',
    defaultValue: false,
  });
  /** Developers see a shared screen beside its owner's camera instead of behind it. */
  readonly splitParticipantsScreenshares = this.store.dataEvent<boolean>({
    key: 'callScreens.splitScreens',
    storeLocation: 'Local',
    defaultValue: false,
  });
  /** Developers get the few buttons of phones on every screen. */
  readonly useMobileControlsAlways = this.store.dataEvent<boolean>({
    key: 'callScreens.mobileControls',
    storeLocation: 'Local',
    defaultValue: false,
  });

  constructor() {
    inject(DestroyRef).onDestroy(this.picked.on((callId) => this.selectedActiveCall.set(callId)));
  }

  /** For the window that is about to show the call, which may be another one. */
  pick(callId: string): void {
    PromiseHelper.fireAndForget(this.picked.set(callId));
  }
}
