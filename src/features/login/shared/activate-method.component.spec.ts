import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import {
  UserEmailAuthenticationMethod,
  UserEmailAuthenticationMethodDetails,
  UserOtpAuthenticationMethod,
  UserOtpAuthenticationMethodDetails,
} from '#api/messages/user-security';
import { NotificationService } from '#ui/frame/contract/notifications';
import { englishTexts } from '#ui/widgets/testing';
import { ActivateMethodComponent } from './activate-method.component';

afterEach(() => TestBed.resetTestingModule());

function show(details: UserOtpAuthenticationMethodDetails | UserEmailAuthenticationMethodDetails) {
  const ask = vi.fn(async (_isKnown: unknown, _query: { content?: unknown }) => false);
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: ApiClientService, useValue: { simplePromiseSingleResponse: ask } },
      { provide: NotificationService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(ActivateMethodComponent);
  const activated = vi.fn();
  fixture.componentInstance.activated.subscribe(activated);
  fixture.componentRef.setInput('details', details);
  return { ask, activated, settle: () => fixture.whenStable() };
}

it('sends a code once, as soon as it is complete, and takes another one after a wrong one', async () => {
  const method = UserOtpAuthenticationMethod.of({ id: 5, codeLength: 4 });
  const { ask, activated, settle } = show(
    UserOtpAuthenticationMethodDetails.of({ userOtpAuthenticationMethod: method, qrCodeDataUrl: 'data:,' }),
  );
  await settle();
  const type = (value: string) => fireEvent.input(screen.getByRole('textbox'), { target: { value } });
  type('123');
  expect(ask).not.toHaveBeenCalled();
  type('1234');
  type('1235');
  expect(ask).toHaveBeenCalledOnce();
  await settle();
  expect(screen.getByRole('alert')).toBeTruthy();
  ask.mockResolvedValue(true);
  type('1236');
  await vi.waitFor(() => expect(activated).toHaveBeenCalledOnce());
});

it.each([
  ['an inactive one can have a code sent', { active: false }, false, 1, 0],
  ['with a code on its way, there is a place for it', { active: false }, true, 1, 1],
  ['an active one asks for nothing', { active: true }, false, 0, 0],
])('mail: %s', async (_, fields, challengeStateOpen, buttons, inputs) => {
  const method = UserEmailAuthenticationMethod.of({ id: 5, ...fields });
  const { settle } = show(
    UserEmailAuthenticationMethodDetails.of({ userEmailAuthenticationMethod: method, challengeStateOpen }),
  );
  await settle();
  expect(screen.queryAllByRole('button')).toHaveLength(buttons);
  expect(screen.queryAllByRole('textbox')).toHaveLength(inputs);
});
