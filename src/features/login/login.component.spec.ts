import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import type { DetachedWindowAPI } from 'happy-dom';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService, ThirdPartyLoginService } from '#api/contract/login';
import { getValidUrl } from '#api/login/server-address';
import {
  MfaAuthenticationInvalidCodeResponseContent,
  MfaAuthenticationResponseContentComplete,
  MfaAuthenticationSentCodeStateResponseContent,
} from '#api/messages/login-flow';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { englishTexts } from '#ui/widgets/testing';
import { LoginComponent } from './login.component';
import { type LoginSurroundings, loginSurroundings } from './surroundings';

// Angular renders in the next frame, which stays real.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
});

async function setUp(surroundings: Partial<LoginSurroundings> = {}, baseUrl = `${location.origin}/`) {
  const onLoggedInChanged = new DataEventDispatcher('NotLoggedIn');
  const onConnectionStatus = new DataEventDispatcher<object>({ online: true });
  const onConnectionFailed = new EventDispatcher();
  const login = {
    baseUrl,
    onLoggedInChanged,
    onConnectionFailed,
    getValidUrl,
    connectWithBaseUrl: vi.fn(),
    abortLogin: vi.fn(),
    login: vi.fn(),
    loginDelegated: vi.fn(),
    passwordReset: vi.fn(),
    loginWithThirdParty: vi.fn(),
  };
  const simplePromiseSingleResponse = vi.fn();
  const api = { onConnectionStatus, onConnectionReset: new EventDispatcher(), simplePromiseSingleResponse };
  const thirdParty = {
    fetchAvailableProviders: async () => ({
      providers: [{ displayName: 'Company', openInNativeBrowser: true }],
      supportsSmartphoneLogin: false,
    }),
  };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: LoginService, useValue: login },
      { provide: ApiClientService, useValue: api },
      { provide: ThirdPartyLoginService, useValue: thirdParty },
      { provide: loginSurroundings, useValue: { installed: false, loginAs: false, ...surroundings } },
    ],
  });
  const page = TestBed.createComponent(LoginComponent);
  const settle = async (msecs = 0) => {
    await vi.advanceTimersByTimeAsync(msecs);
    await page.whenStable();
  };
  document.body.append(page.nativeElement);
  await settle(750);

  const type = (label: string, value: string) =>
    fireEvent.input(screen.getByLabelText(label), { target: { value } });
  const press = async (name: string) => {
    await settle();
    fireEvent.click(screen.getByRole('button', { name }));
    await settle();
  };
  const changeStatus = async (status: string, connection: object = {}) => {
    onConnectionStatus.trigger({ online: true, ...connection });
    onLoggedInChanged.trigger(status);
    await settle();
  };
  return {
    login,
    answers: simplePromiseSingleResponse,
    onConnectionFailed,
    settle,
    type,
    press,
    changeStatus,
  };
}

it('logs in, shows that it takes long, and says at the password what went wrong', async () => {
  const { login, type, press, settle } = await setUp();
  let answer = (_: object) => {};
  login.login.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  type('User name', 'anna');
  type('Password', 'wrong');
  await press('Log in');
  expect(login.login).toHaveBeenCalledWith('anna', 'wrong', false, undefined);

  const button = screen.getByRole('button', { name: 'Log in' });
  await settle(499);
  expect(button.getAttribute('aria-busy')).toBe('false');
  await settle(1);
  expect(button.getAttribute('aria-busy')).toBe('true');

  answer({ success: false, error: 'INVALID_LOGIN', failedLogins: 2 });
  await settle();
  expect(button.getAttribute('aria-busy')).toBe('false');
  expect(screen.getByRole('alert').textContent).toContain('wrong (attempt 2)');
  expect(screen.getByLabelText('Password').getAttribute('aria-describedby')).toBe(
    screen.getByRole('alert').id,
  );
});

it.each([
  ['ANNA', 'login', ['anna', 'secret', false, undefined]],
  ['jonas', 'loginDelegated', ['anna', 'secret', 'jonas', undefined]],
] as const)('logs in as %s with %s', async (actAs, operation, expected) => {
  const { login, type, press } = await setUp({ loginAs: true });
  login[operation].mockResolvedValue({ success: true });
  type('User name', 'anna');
  type('Password', 'secret');
  type('Log in as', actAs);
  await press('Log in');
  expect(login[operation]).toHaveBeenCalledWith(...expected);
});

it('takes an Enter that follows the last letter at once, but no empty form', async () => {
  const { login, settle, type } = await setUp();
  login.login.mockResolvedValue({ success: true });
  // What a browser makes of Enter in a field.
  const enter = () => screen.getByRole('button', { name: 'Log in' }).click();
  type('User name', 'anna');
  enter();
  expect(login.login).not.toHaveBeenCalled();
  type('Password', 'secret');
  enter();
  await settle();
  expect(login.login).toHaveBeenCalledOnce();
});

it('sends the password only to the server that is shown', async () => {
  const { login, type, press } = await setUp({ installed: true }, '');
  login.login.mockResolvedValue({ success: false, error: 'INVALID_BASE_URL' });
  type('Server address', ' Phone.Example ');
  type('User name', 'anna');
  type('Password', 'secret');
  await press('Log in');
  expect(login.login).toHaveBeenCalledWith('anna', 'secret', true, 'phone.example');
  expect(screen.getByRole('alert').textContent).toContain('not a valid address');
});

it('asks for a server when a damaged link names none', async () => {
  await setUp({}, '');
  expect(screen.getByLabelText('Server address')).toBe(document.activeElement);
});

it('names a server that is not the one the page came from', async () => {
  await setUp({}, 'https://elsewhere.example/');
  expect(screen.getByText('elsewhere.example')).toBeTruthy();
});

it('asks for the server first in a narrow window', async () => {
  const { happyDOM } = window as unknown as { happyDOM: DetachedWindowAPI };
  happyDOM.setViewport({ width: 390 });
  const { login, type, press } = await setUp({ installed: true }, '');
  type('Server address', 'nowhere');
  await press('Continue');
  expect(screen.getByRole('alert').textContent).toContain('not a valid address');
  type('Server address', 'phone.example');
  await press('Continue');
  expect(login.connectWithBaseUrl).toHaveBeenCalledWith('https://phone.example/');
  expect(screen.getByLabelText('Password')).toBeTruthy();
  await press('Change');
  expect(screen.queryByLabelText('Password')).toBeNull();
  happyDOM.setViewport({ width: 1280 });
});

it('does not call a code sent that the server holds back', async () => {
  const { answers, changeStatus, settle } = await setUp();
  const mfaAuthMethods = [{ id: 'mail', type: 'SendCode', digitLength: 6 }];
  await changeStatus('MfaRequired', { mfaRequired: true, mfaAuthMethods });
  const answer = { authMethodId: 'mail', requestDateFormatted: '10:15', state: 'RateLimit' };
  answers.mockResolvedValueOnce(MfaAuthenticationSentCodeStateResponseContent.of(answer));
  fireEvent.click(screen.getByText('Send code'));
  await settle();
  expect(screen.getByRole('alert').textContent).toContain('Please wait');
  expect(screen.queryByText(/10:15/)).toBeNull();
});

it('takes the second factor, and asks again after a wrong code', async () => {
  const { answers, type, press, changeStatus, settle } = await setUp();
  const mfaAuthMethods = [{ id: 1, type: 'Otp', digitLength: 6 }];
  const owed = { mfaRequired: true, rememberMe: true, mfaAuthMethods };
  await changeStatus('MfaRequired', owed);
  answers.mockResolvedValueOnce(new MfaAuthenticationInvalidCodeResponseContent());
  type('Code', '111111');
  await press('Confirm');
  await settle();
  expect(screen.getByRole('alert').textContent).toContain('wrong or has expired');
  const code = screen.getByLabelText<HTMLInputElement>('Code');
  expect([code.value, document.activeElement]).toEqual(['', code]);

  type('Code', '12');
  // The line was away for so long that the server has begun a new session, which waits for the same code.
  await changeStatus('NotLoggedIn', { ...owed, online: false });
  expect([code.value, code.isConnected]).toEqual(['12', true]);
  await changeStatus('MfaRequired', owed);
  type('Code', '');

  answers.mockResolvedValueOnce(new MfaAuthenticationResponseContentComplete());
  fireEvent.paste(code, { clipboardData: { getData: () => ' 123 456\n' } });
  await press('Confirm');
  expect(answers.mock.lastCall?.[1].content).toMatchObject({ solution: '123456', trustDevice: true });
  await changeStatus('NotLoggedIn');
  expect(screen.getByLabelText<HTMLInputElement>('Code').disabled).toBe(true);
  await settle(15_000);
  expect(screen.getByLabelText<HTMLInputElement>('Code').disabled).toBe(false);
});

it('waits for a provider in the browser until the user gives up', async () => {
  const { login, press } = await setUp({ installed: true });
  login.loginWithThirdParty.mockReturnValue(new Promise(() => {}));
  await press('Log in with Company');
  expect(screen.getByText('Log in in your browser')).toBeTruthy();
  await press('Cancel');
  expect(login.abortLogin).toHaveBeenCalled();
  expect(screen.getByLabelText<HTMLInputElement>('Password').readOnly).toBe(false);
});

it('takes a new password only when it was typed twice alike', async () => {
  const { login, type, press } = await setUp({ resetId: 'r1' });
  login.passwordReset.mockResolvedValue({ success: true });
  history.replaceState(null, '', '?resetId=r1&lang=en');
  type('New password', 'one');
  type('Repeat new password', 'two');
  await press('Save password');
  expect(login.passwordReset).not.toHaveBeenCalled();
  expect(screen.getByRole('alert').textContent).toContain('differ');
  type('Repeat new password', 'one');
  await press('Save password');
  expect(login.passwordReset).toHaveBeenCalledWith('r1', 'one', {
    rememberMe: false,
    resetOtherDevices: true,
    baseUrl: undefined,
  });
  // The link is used up, and a later login in this tab is an ordinary one.
  expect(location.search).toBe('?lang=en');
});

it('asks again for a password that is not on its way or went to another address, and then goes back', async () => {
  const fetch = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('', { status: 500 }));
  const { type, press, settle } = await setUp({}, 'phone.example');
  type('User name', 'anna');
  await press('Forgot password');
  expect(screen.getByLabelText<HTMLInputElement>('User name or email address').value).toBe('anna');
  await press('Request a password');
  expect(screen.getByRole('alert').textContent).toContain('did not arrive');

  fetch.mockResolvedValue(new Response('', { status: 200 }));
  await press('Request a password');
  expect(screen.getByRole('status').textContent).toContain('on its way');

  await settle(20_000);
  await press('Back to the login');
  await press('Forgot password');
  await settle(20_000);
  type('User name or email address', 'anna@phone.example');
  await press('Request a password');
  expect(screen.getByRole('status').textContent).toContain('on its way');
  await settle(30_000);
  expect(screen.getByLabelText('Password')).toBeTruthy();
  fetch.mockRestore();
});
