import { computed, DestroyRef, effect, Injectable, inject, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { EmbeddedInfo } from '#foundation/contract/client';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { delayUntilConnectionLostIconMsecs, determineOverlayType } from './overlay-type';

const lookAgainMsecs = 500;

const log = getLogger('RootComponent');

/** Follows login and connection, and says what covers the window. */
@Injectable({ providedIn: 'root' })
export class OverlayState {
  private readonly login = inject(LoginService);
  private readonly window = WindowHelper.windowType as AppWindow;
  private readonly api = inject(ApiClientService);
  private readonly status = dataEventToSignal(this.api.onConnectionStatus);
  private readonly translationLoaded = dataEventToSignal(inject(TranslateService).onInitDone);
  private readonly connectionWasOnline = signal(false);
  /** Nobody is logged in either while a lost session is replaced, but then the user has nothing to do. */
  private readonly loginRequired = signal(false);
  private readonly now = signal(Date.now());

  /** Since the last login. */
  readonly loggedOut = signal(false);

  private readonly decision = computed(
    () => {
      const status = this.status();
      const loginRequired = this.loginRequired();
      // Who may log in here needs the login page most when the connection went with the login.
      const hasLoginPage = this.window === 'Browser' || this.window === 'Login';
      return determineOverlayType({
        window: this.window,
        phoneShell: MobileNativeHelper.mobileNative,
        translationLoaded: !!this.translationLoaded(),
        embeddedWithoutRight:
          EmbeddedInfo.embedded &&
          !!status?.loggedIn &&
          !!status.features?.includes('EmbeddedApp') &&
          !status.userRights?.includes('EmbeddedApp'),
        loggedOut: this.loggedOut(),
        loginRequired,
        connectionWasOnline: this.connectionWasOnline() && !(loginRequired && hasLoginPage),
        status,
        now: this.now(),
      });
    },
    { equal: EqualityHelper.equals },
  );

  readonly overlay = computed(() => this.decision().overlay);

  /** The connection has been away for a moment, which does not yet keep anybody from working. */
  readonly pendingConnectionDowngrade = computed(() => {
    const since = this.status()?.lastOnlineDateTime ?? 0;
    return this.decision().pendingDowngrade && this.now() - since > delayUntilConnectionLostIconMsecs;
  });

  constructor() {
    effect(() => {
      if (this.status()?.online) this.connectionWasOnline.set(true);
      this.now.set(Date.now());
    });
    effect(() => {
      const { overlay, reason, pendingDowngrade } = this.decision();
      log.i(`Overlay is ${overlay}${pendingDowngrade ? ',PendingDowngrade' : ''} because ${reason}`)();
    });
    effect((onCleanup) => {
      if (!this.decision().pendingDowngrade) return;
      const timer = setInterval(() => this.now.set(Date.now()), lookAgainMsecs);
      onCleanup(() => clearInterval(timer));
    });
    const removers = [
      this.login.onLogout.on(() => this.loggedOut.set(true)),
      this.api.onLoginRequired.on(() => this.loginRequired.set(true)),
      this.login.onLoggedInChanged.on((status) => {
        const isLoggedIn = status === 'Authenticated' || status === 'MfaRequired' || status === 'Anonymous';
        if (isLoggedIn) this.loggedOut.set(false);
        // Without an address there is no server that could ask.
        if (isLoggedIn || !this.login.baseUrl) this.loginRequired.set(!isLoggedIn);
      }),
    ];
    inject(DestroyRef).onDestroy(() => {
      for (const remove of removers) remove();
    });
  }
}
