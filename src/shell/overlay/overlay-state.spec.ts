import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiClientService, type ApiConnectionStatus, type LoginStatus } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { OverlayState } from './overlay-state';
import { delayUntilConnectionLostOverlayMsecs } from './overlay-type';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('asks for a login only when the server does, not while it is out of reach', () => {
  const onConnectionStatus = new DataEventDispatcher<ApiConnectionStatus>();
  const onLoginRequired = new EventDispatcher();
  const onLoggedInChanged = new DataEventDispatcher<LoginStatus>('Unknown');
  const login = { onLoggedInChanged, onLogout: new EventDispatcher(), baseUrl: 'http://localhost/' };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiClientService, useValue: { onConnectionStatus, onLoginRequired } },
      { provide: LoginService, useValue: login },
      { provide: TranslateService, useValue: { onInitDone: new DataEventDispatcher(true) } },
    ],
  });
  const state = TestBed.inject(OverlayState);
  const shownAfter = (msecs: number) => {
    TestBed.tick();
    vi.advanceTimersByTime(msecs);
    TestBed.tick();
    return state.pendingConnectionDowngrade() ? `${state.overlay()}, sign` : state.overlay();
  };
  expect(shownAfter(0)).toBe('Loading');

  const online = { online: true, suspended: false, mfaRequired: false, loggedIn: true };
  onConnectionStatus.trigger(online);
  onLoggedInChanged.trigger('Authenticated');
  expect(shownAfter(0)).toBe('None');

  // The session is gone as well, and the next one waits for the line.
  onLoggedInChanged.trigger('NotLoggedIn');
  const lost = { online: false, loggedIn: false, errorMessage: 'No server', lastOnlineDateTime: Date.now() };
  onConnectionStatus.trigger({ ...online, ...lost });
  expect([shownAfter(1000), shownAfter(5000), shownAfter(delayUntilConnectionLostOverlayMsecs)]).toEqual([
    'None',
    'None, sign',
    'ConnectionLost',
  ]);
  onLoginRequired.trigger();
  expect(shownAfter(0)).toBe('LoginRequired');
});
