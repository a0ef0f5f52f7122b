import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import {
  MfaNotification,
  MfaNotificationResolveResponseContent,
  MfaNotificationSubscribeResponseContent,
  ResolvedMfaNotification,
} from '#api/messages/login-flow';
import { MfaNotificationService } from './mfa-notifications';

const login = (uuid: string) =>
  MfaNotification.of({
    uuid,
    insecureUuid: `push-${uuid}`,
    deviceType: 'Tablet',
    remoteIp: '10.0.0.7',
    createdFormatted: '10:32',
  });

function setUp() {
  const news = new Subject<MfaNotificationSubscribeResponseContent>();
  const answer = vi.fn(async () => MfaNotificationResolveResponseContent.of({ succcess: true }));
  const shown = new Map<
    string,
    { origin: readonly string[]; accept: () => unknown; decline: () => unknown }
  >();
  let count = 0;
  const service = new MfaNotificationService(
    { permanentSubscription: () => news, simplePromiseSingleResponse: answer } as never,
    {
      publishMfa(origin, accept, decline) {
        shown.set(`n${++count}`, { origin, accept, decline });
        return `n${count}`;
      },
      remove: (id) => shown.delete(id),
    },
  );
  const tell = (fields: Partial<MfaNotificationSubscribeResponseContent>) =>
    news.next(MfaNotificationSubscribeResponseContent.of(fields));
  const sent = () => answer.mock.lastCall as unknown as [unknown, { content: object }];
  return { service, tell, shown, answer, sent };
}

it('asks once about each login, and no longer when somebody decided', () => {
  const { service, tell, shown } = setUp();
  const decided = vi.fn();
  service.onMfaResolved.on(decided);
  tell({ fullList: true, newNotifications: [login('a'), login('b')] });
  tell({ newNotifications: [login('a'), login('c')] });
  expect([...shown.values()].map(({ origin }) => origin)).toEqual(
    Array(3).fill(['Tablet', '10.0.0.7', '10:32']),
  );
  tell({ resolvedNotifications: [ResolvedMfaNotification.of({ uuid: 'b' })] });
  expect([[...shown.keys()], decided.mock.calls.length]).toEqual([['n1', 'n3'], 1]);
  tell({ fullList: true, newNotifications: [login('c')] });
  expect([...shown.keys()]).toEqual(['n3']);
});

it('sends the answer, and asks again when it did not count', async () => {
  const { tell, shown, answer, sent } = setUp();
  tell({ newNotifications: [login('a')] });
  answer.mockRejectedValueOnce(new Error('offline'));
  shown.get('n1')?.accept();
  await vi.waitFor(() => expect(shown.has('n2')).toBe(true));
  shown.get('n2')?.decline();
  await vi.waitFor(() => expect(shown.has('n2')).toBe(false));
  expect(sent()[1].content).toMatchObject({ uuid: 'a', accept: false });
});

it('takes an answer from a push notification, also for a login it has not heard of', async () => {
  const { service, answer, sent } = setUp();
  answer.mockResolvedValueOnce(
    MfaNotificationSubscribeResponseContent.of({ newNotifications: [login('x')] }) as never,
  );
  await service.pushNotificationAction('push-x', true);
  expect(sent()[1].content).toMatchObject({ uuid: 'x', accept: true });
  answer.mockResolvedValueOnce(MfaNotificationSubscribeResponseContent.of({}) as never);
  await expect(service.pushNotificationAction('push-y', true)).rejects.toThrow('waits no longer');
});
