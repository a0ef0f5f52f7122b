// @vitest-environment node
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ApiClientError } from '#api/contract/api-client-error';
import { ErrorMessage, Response } from '#api/contract/envelope';
import { FieldErrors, UpdateError, UpdateErrors } from '#api/messages/data-access';
import { VoipSettingsUpdateResponse } from '#api/messages/telephony-settings-updates';
import { systemClock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { TestHost, type TestWindow } from '#foundation/messaging/testing';
import type { NotificationText } from '#ui/frame/contract/notification';
import type { NewNotification } from '#ui/frame/contract/notifications';
import { errorLines } from '#ui/frame/error-lines';
import { NotificationList, NotificationListImpl, notificationListDescription } from './notification-list';
import { NotificationServiceImpl } from './notification-service';

const info = (text: string, more: Partial<NewNotification> = {}): NewNotification => ({
  type: 'Info',
  lines: [{ msg: text }],
  ...more,
});

const texts = ({ onChanged }: Pick<NotificationList, 'onChanged'>) =>
  onChanged.value?.map(({ message }) => message?.msg);

describe('the notifications of several windows', () => {
  const host = new TestHost();
  const api = host.open('Api');
  const serve = () =>
    createIpcServer(api.ipc, new NotificationListImpl(systemClock), notificationListDescription);
  serve();
  afterEach(() => vi.restoreAllMocks());

  const open = (window: TestWindow = host.open('Tq')) =>
    new NotificationServiceImpl(
      createIpcClient('Api', window.ipc, notificationListDescription),
      window.id,
      systemClock,
    );
  const shows = (service: NotificationServiceImpl, ...expected: string[]) =>
    vi.waitFor(() => expect(texts(service)).toEqual(expected));

  it('are one list, in the order of what was said', async () => {
    const [here, there] = [open(), open()];
    const id = here.publishNotification(info('first'));
    here.remove(id);
    const run = vi.fn();
    const twice = { id: 'one', buttons: [{ message: 'Go', run, closeOnClick: false }] };
    here.publishNotification(info('second', twice));
    here.publishNotification(info('too late', twice));
    const last = here.publishNotification(info('third'));
    await shows(there, 'second', 'third');
    there.triggerButtonByIndex('one', 0);
    await vi.waitFor(() => expect(run).toHaveBeenCalledOnce());
    there.remove('one');
    there.remove(last);
    await shows(here);
  });

  it('do what was asked for in one window when a button is pressed in another, once', async () => {
    const [here, there, elsewhere] = [open(), open(), open()];
    const [accept, decline, closed] = [vi.fn(), vi.fn(), vi.fn()];
    const buttons = [
      { message: 'Accept', run: accept },
      { message: 'Decline', run: decline },
    ];
    const id = here.publishNotification(info('Visitor', { buttons, onUnanswered: closed }));
    await shows(there, 'Visitor');
    there.triggerButtonByIndex(id, 0);
    there.triggerButtonByIndex(id, 0);
    elsewhere.triggerButtonByIndex(id, 1);
    await shows(here);
    expect([accept, decline, closed].map((spy) => spy.mock.calls.length)).toEqual([1, 0, 0]);

    const unanswered = here.publishNotification(info('Nobody answers', { buttons, onUnanswered: closed }));
    await shows(there, 'Nobody answers');
    there.remove(unanswered);
    await vi.waitFor(() => expect(closed).toHaveBeenCalledOnce());
  });

  it('begin anew with the window that holds them', async () => {
    const service = open();
    service.publishNotification(info('before'));
    await shows(service, 'before');
    api.reload();
    serve();
    await shows(service);
    service.publishNotification(info('after'));
    await shows(service, 'after');
    host.close();
  });
});

const refusal = (field: string, message: string, ...errorArgs: number[]) =>
  FieldErrors.of({
    fieldErrors: new Map([[field, UpdateErrors.of({ errors: [UpdateError.of({ message, errorArgs })] })]]),
  });

it.each<[string, unknown, readonly NotificationText[]]>([
  ['a refused request', new ApiClientError('Timeout'), [{ key: 'generic.error.timeout' }]],
  [
    'a right that the server misses',
    new ApiClientError('ErrorResponse', { errorMessage: ErrorMessage.of({ error: 'Not enough rights' }) }),
    [{ key: 'generic.error.notEnoughRights' }],
  ],
  [
    'what the server answers in words',
    new ApiClientError('ErrorStatus', { messages: [Response.of({ content: 'Line busy', status: 'Error' })] }),
    [{ key: 'generic.error.errorStatus' }, { msg: 'Line busy' }],
  ],
  [
    'what an answer refuses, field by field',
    VoipSettingsUpdateResponse.of({
      fieldErrorsById: new Map([['12', refusal('targetNumber', 'Not a number')]]),
      globalErrors: refusal('name', 'validationError.maxLength', 120, 100),
    }),
    [
      { key: 'validationError.maxLength', args: [120, 100], field: 'name' },
      { msg: 'Not a number', field: 'targetNumber' },
    ],
  ],
  ['an answer without a reason', new FieldErrors(), [{ key: 'generic.error.errorResponse' }]],
  ['an error', new TypeError('No microphone'), [{ msg: 'No microphone' }]],
  ['a text', 'No microphone', [{ msg: 'No microphone' }]],
  ['something with a title', { titleKey: 'call.failed', titleArgs: 7 }, [{ key: 'call.failed', args: 7 }]],
  [
    'a missing right, under the title of what was tried',
    RejectionReason.from('Not enough rights for 12', { title: 'Not saved' }),
    [{ msg: 'Not saved' }, { key: 'generic.error.notEnoughRights' }],
  ],
  ['what the user stopped', RejectionReason.from('Stopped', { silentError: true }), []],
])('%s is said in words', (_, reason, expected) => {
  expect(errorLines(reason)).toEqual(expected);
});

describe('over time', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('a notification is still heard after others were lost', async () => {
    const list = new NotificationListImpl(systemClock);
    const hangs = vi.spyOn(list, 'publishNotificationIpc').mockReturnValueOnce(new Promise(() => {}));
    const service = new NotificationServiceImpl(list, 1, systemClock);
    service.publishNotification(info('lost'));
    await vi.advanceTimersByTimeAsync(10);
    service.publishNotification(info('heard'));
    await vi.advanceTimersByTimeAsync(60_000);
    expect(hangs).toHaveBeenCalledTimes(2);
    expect(texts(service)).toEqual(['heard']);
  });

  it('notifications go when their time is over, counted from the first display if they say so', async () => {
    const service = new NotificationServiceImpl(new NotificationListImpl(systemClock), 1, systemClock);
    service.publishNotification(info('stays'));
    service.publishNotification(info('5 s', { expiresAfterCreatedMs: 5000 }));
    const seen = service.publishNotification(info('3 s after display', { expiresAfterDisplayedMs: 3000 }));
    await vi.advanceTimersByTimeAsync(4500);
    expect(texts(service)).toHaveLength(3);
    await vi.advanceTimersByTimeAsync(2000);
    expect(texts(service)).toEqual(['stays', '3 s after display']);

    service.markDisplayed([seen]);
    await vi.advanceTimersByTimeAsync(2000);
    service.markDisplayed([seen]);
    await vi.advanceTimersByTimeAsync(2500);
    expect(texts(service)).toEqual(['stays']);
  });

  it('an error that comes again is listed once, as the latest', async () => {
    const service = new NotificationServiceImpl(new NotificationListImpl(systemClock), 1, systemClock);
    for (const text of ['no microphone', 'no line', 'no microphone'])
      service.publishNotification(info(text, { type: 'Error' }));
    for (const text of ['hello', 'hello']) service.publishNotification(info(text));
    await vi.advanceTimersByTimeAsync(10);
    expect(texts(service)).toEqual(['no line', 'no microphone', 'hello', 'hello']);
  });

  it('only the latest step of an update is listed, and keeps its place', async () => {
    const service = new NotificationServiceImpl(new NotificationListImpl(systemClock), 1, systemClock);
    service.publishNotification(info('available', { type: 'AutoUpdateAvailable' }));
    const id = service.publishNotification(info('10 %', { type: 'AutoUpdateProgress' }));
    service.publishNotification(info('other'));
    await vi.advanceTimersByTimeAsync(10);
    service.updateNotification({ ...service.getById(id)!, message: { msg: '20 %' } });
    await vi.advanceTimersByTimeAsync(10);
    expect(texts(service)).toEqual(['20 %', 'other']);
  });
});
