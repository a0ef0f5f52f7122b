import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { DaoUpdateResponse } from '#api/messages/data-access';
import { UserResponse } from '#api/messages/user-administration';
import { UserEmailAuthenticationForUserResponse } from '#api/messages/user-lists';
import { UserEmailAuthenticationMethod, UserOtpAuthenticationMethod } from '#api/messages/user-security';
import { User } from '#api/messages/users';
import { DataEventDispatcher } from '#foundation/contract/events';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { DialogService } from '#ui/widgets/dialog';
import { englishTexts } from '#ui/widgets/testing';
import { UserMfaComponent } from './user-mfa.component';

afterEach(() => TestBed.resetTestingModule());

function setUp(response: Partial<UserResponse>) {
  const provide = (key: unknown, useValue: object) => ({ provide: key, useValue });
  const ask = vi.fn(async (): Promise<unknown> => DaoUpdateResponse.of({ success: false }));
  const publishError = vi.fn();
  const openAssociatePopup = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      provide(AppRef, { openAssociatePopup }),
      provide(LayoutManager, {}),
      provide(ApiClientService, { simplePromiseSingleResponse: ask }),
      provide(DialogService, { ask: async () => true }),
      provide(NotificationService, { publishError }),
      provide(LoginService, { user: new DataEventDispatcher({ userId: 1 }) }),
      provide(RightsService, { onRights: new DataEventDispatcher(new Set(['WriteAllUsers'])) }),
    ],
  });
  const fixture = TestBed.createComponent(UserMfaComponent);
  fixture.componentRef.setInput('userResponse', UserResponse.of({ user: User.of({ id: 7 }), ...response }));
  const press = async (name: string) => {
    await fixture.whenStable();
    fireEvent.click(screen.getByRole('button', { name }));
    await fixture.whenStable();
  };
  return { ask, openAssociatePopup, press, publishError, settle: () => fixture.whenStable() };
}

it('tells a method that works from one that waits or is forbidden', async () => {
  const { settle } = setUp({
    mfaEmailAuthenticationMethodsAllowed: false,
    otpAuthMethods: [
      UserOtpAuthenticationMethod.of({ id: 1, name: 'Phone', active: true }),
      UserOtpAuthenticationMethod.of({ id: 2, name: 'Tablet' }),
    ],
    emailAuthMethods: [UserEmailAuthenticationMethod.of({ id: 1, email: 'jonas@example', active: true })],
  });
  await settle();
  const states = ['Phone', 'Tablet', 'jonas@example'].map((name) =>
    screen.getByRole('button', { name }).nextElementSibling?.textContent?.trim(),
  );
  expect(states).toEqual(['Active', 'Not active yet', 'Not allowed']);
});

it('says so when the second factor could not be required', async () => {
  const { press, publishError } = setUp({});
  await press('Require a second factor');
  await vi.waitFor(() => expect(publishError).toHaveBeenCalledOnce());
  expect(publishError.mock.calls[0]?.[1]).toEqual({ key: 'error.mfa.activate' });
});

it('says why somebody could not be given codes by mail', async () => {
  const personAddress = { email: 'jonas@example' } as UserResponse['personAddress'];
  const { ask, openAssociatePopup, press, publishError } = setUp({
    personAddress,
    writeMfaEmailAllowed: true,
  });
  ask.mockResolvedValue(UserEmailAuthenticationForUserResponse.of({ insufficientRights: [7] }));
  await press('Codes by email');
  await vi.waitFor(() => expect(publishError).toHaveBeenCalledOnce());
  expect(publishError.mock.calls[0]?.[0]).toMatchObject({
    titleKey: 'component.user-mfa.insufficientRights',
  });
  expect(openAssociatePopup).not.toHaveBeenCalled();
});
