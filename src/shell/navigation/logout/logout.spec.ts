import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { DataEventDispatcher } from '#foundation/contract/events';
import { LogoutService } from '#host/contract/logout';
import { logoutApp } from '../apps';
import { openNavigationWindow } from '../testing';
import { LogoutComponent } from './logout.component';

afterEach(() => TestBed.resetTestingModule());

it.each([
  ['Log out', true, [true, false, 'UnencryptedCache']],
  ['Log out and forget device', true, [true, true, 'All']],
  ['Log out', false, [true, false, 'UnencryptedCache']],
  ['Log out and delete everything', false, [true, false, 'All']],
])('%s, with a device that is trusted: %s', async (name, mfaTrustDevice, expected) => {
  const logout = vi.fn(async () => true);
  const { layout, settle } = await openNavigationWindow({
    providers: [
      {
        provide: ApiClientService,
        useValue: { onConnectionStatus: new DataEventDispatcher({ mfaTrustDevice, mfaAuthMethods: [{}] }) },
      },
      { provide: LogoutService, useValue: { logout } },
    ],
  });
  await layout.openPopup(undefined, 'popup.logout', logoutApp);
  await settle();
  fireEvent.click(screen.getByRole('button', { name }));
  expect(logout).toHaveBeenCalledExactlyOnceWith(...expected);
  expect(layout.getAppRef('popup.logout')).toBeUndefined();
});

it('whoever has logged in again is not asked once more', async () => {
  const { layout, settle } = await openNavigationWindow({
    providers: [
      { provide: ApiClientService, useValue: { onConnectionStatus: new DataEventDispatcher({}) } },
      { provide: LogoutService, useValue: {} },
    ],
  });
  const closed = vi.spyOn(LogoutComponent.prototype, 'afterAppInitialized');
  await layout.loadState({ apps: { 'popup.logout': { type: logoutApp.name, area: 'Popup' } } });
  await settle();
  expect(closed).toHaveBeenCalledWith(true);
  expect(layout.getAppRef('popup.logout')).toBeUndefined();
});
