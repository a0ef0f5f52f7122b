import { expect, it, test, vi } from 'vitest';
import { SimulatedClock } from '#api/transport/testing';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { CallListSender } from './call-list';
import { shellColors } from './color-scheme';
import { onNewLogin } from './new-logins';
import { recentContacts } from './recent-contacts';
import { ScreenEvents } from './screen-events';
import { ShellCalls } from './shell-calls';

const party = (me: boolean) => ({ me, caller: me, displayName: me ? 'Anna' : 'Jonas' });
const call = (callId: string, more = {}) => ({ callId, caller: party(true), callee: party(false), ...more });
const list = (...calls: unknown[]) => ({ serverTime: 1, localTime: 2, calls }) as never;

it("tells the phone's call screen only the latest calls, and only those with two sides", async () => {
  const clock = new SimulatedClock();
  const updateCallList = vi.fn();
  const sender = new CallListSender({ updateCallList }, clock);
  sender.enqueue(list());
  sender.enqueue(list(call('a', { callScreenCallId: 'screen' }), call('b', { callee: undefined })));
  await clock.pass(1);
  sender.enqueue(list(call('a', { callScreenCallId: 'screen' }), call('b', { callee: undefined })));
  await clock.pass(1);
  expect(updateCallList).toHaveBeenCalledOnce();
  expect(updateCallList.mock.lastCall?.[0].calls).toMatchObject([
    { callId: 'screen', outgoing: true, other: { displayName: 'Jonas' } },
  ]);
});

it('counts a login once for each user and server', () => {
  const onConnectionStatus = new DataEventDispatcher<never>();
  const api = { onConnectionStatus, baseUrl: 'https://a/' };
  const told: string[] = [];
  onNewLogin(api, (name) => told.push(name));
  const anna = { online: true, userName: 'anna', loggedIn: true };
  onConnectionStatus.trigger({ online: true, userName: 'anna', loggedIn: false } as never);
  onConnectionStatus.trigger({ ...anna } as never);
  onConnectionStatus.trigger({ ...anna } as never);
  api.baseUrl = 'https://b/';
  onConnectionStatus.trigger({ ...anna } as never);
  expect(told).toEqual(['anna', 'anna']);
});

test.each([
  [{ dark: false }, { darkMode: false, windowBackgroundColor: '#FBFBFB' }],
  [{ dark: true }, { darkMode: true, windowBackgroundColor: '#121416' }],
  [{ dark: false, preferences: { backgroundColor: '#ABCDEF' } }, { windowBackgroundColor: '#ABCDEF' }],
  [{ dark: false, preferences: { backgroundColor: 'var(--ink)' } }, { windowBackgroundColor: '#FBFBFB' }],
  [
    { dark: false, conferenceOnSmallScreen: true },
    { darkMode: false, windowBackgroundColor: '#121416' },
  ],
])('the phone takes the colours of %j', (shown, expected) => {
  expect(shellColors({ conferenceOnSmallScreen: false, ...shown })).toMatchObject(expected);
});

it('offers the twenty latest conversations, with a picture where there is one', async () => {
  const allChats = Array.from({ length: 25 }, (_, i) => ({
    jid: `${i}@x`,
    name: `${i}`,
    room: false,
    timestamp: i,
  }));
  const company = { contactId: 1, imageAttachementId: 5, imageDataBase64: 'AA' };
  const avatars = {
    getAvatarInfo: async (_: unknown, jid?: string) => (jid === '0@x' ? { vcard: company } : undefined),
    getAvatarInfoCached: () => undefined,
  };
  const found = await recentContacts({ allChats } as never, avatars as never, 'me@x');
  expect(found?.contacts).toHaveLength(20);
  expect(found?.contacts[0]).toMatchObject({ avatarAttachmentId: 5, avatarAttachmentVersion: undefined });
  expect(found?.ownContact).toMatchObject({ jid: 'me@x', name: 'YOU', latestMessageByMe: true });
  expect(await recentContacts({ allChats: [] } as never, avatars as never, 'me@x')).toBeUndefined();
});

function setUpCalls() {
  const bridge = {
    ...Object.fromEntries(
      [
        'callAnswered',
        'callEnded',
        'callRejected',
        'callMute',
        'callHold',
        'callGrouped',
        'callUngrouped',
      ].map((name) => [name, new EventDispatcher()]),
    ),
    dtmfEntered: new EventDispatcher(),
    closeCallScreenCall: vi.fn(async () => {}),
  };
  const calls = {
    ownActiveCalls: new DataEventDispatcher(list(call('1', { status: 'Open', isActiveWebRtcCall: true }))),
    awaitWebrtcAvailable: async () => true,
    initiateCall: vi.fn(async () => {}),
    accept: vi.fn(async () => {}),
    autoAcceptCallWithWebRtc: vi.fn(async () => true),
    autoRejectCallWithWebRtc: vi.fn(async () => true),
    muteLocal: vi.fn(async () => true),
    hangup: vi.fn(async () => true),
  };
  const notifications = { publishError: vi.fn() };
  const around = { bridge, calls, notifications, awaitApiRecheck: async () => {} } as never;
  return {
    shell: new ShellCalls(around),
    bridge: bridge as never as Record<string, EventDispatcher<unknown>>,
    calls,
    notifications,
    close: bridge.closeCallScreenCall,
  };
}

it('does what the user does on the call screen of the phone', async () => {
  const { shell, bridge, calls } = setUpCalls();
  shell.follow();
  bridge.callMute?.trigger({ callId: '1', mute: true });
  bridge.callMute?.trigger({ callId: 'unknown', mute: true });
  await vi.waitFor(() => expect(calls.muteLocal).toHaveBeenCalledOnce());
  expect(await shell.hangup('1', 'test')).toBe(true);
  expect(await shell.hangup('2', 'test')).toBe(false);
});

it('answers and rejects also what the page has not heard of yet', async () => {
  const { shell, bridge, calls } = setUpCalls();
  shell.follow();
  bridge.callAnswered?.trigger({ callId: '1', video: false });
  expect(calls.accept).toHaveBeenCalledOnce();
  expect(calls.autoAcceptCallWithWebRtc).not.toHaveBeenCalled();
  bridge.callAnswered?.trigger({ callId: '2', video: true });
  bridge.callRejected?.trigger({ callId: '3' });
  await vi.waitFor(() => expect(calls.autoRejectCallWithWebRtc).toHaveBeenCalledOnce());
  expect(calls.autoRejectCallWithWebRtc).toHaveBeenCalledWith('3', 'NativeCallScreenRejected', 30_000);
  expect(calls.autoAcceptCallWithWebRtc).toHaveBeenCalledWith('2', 'Video', 30_000);
  expect(calls.accept).toHaveBeenCalledOnce();
});

it('connects nobody who has hung up before the page has heard of the call', async () => {
  const { shell, bridge, calls } = setUpCalls();
  shell.follow();
  // That one is over, and may ring again.
  bridge.callEnded?.trigger({ callId: '2' });
  bridge.callAnswered?.trigger({ callId: '3', video: false });
  bridge.callEnded?.trigger({ callId: '3' });
  await vi.waitFor(() => expect(calls.autoRejectCallWithWebRtc).toHaveBeenCalled());
  expect(calls.autoRejectCallWithWebRtc.mock.calls).toEqual([['3', 'NativeCallScreenRejected', 30_000]]);
  expect(calls.autoAcceptCallWithWebRtc).not.toHaveBeenCalled();
});

it('takes a call that did not come about from the call screen again, and says why', async () => {
  const { shell, calls, notifications, close } = setUpCalls();
  calls.initiateCall.mockRejectedValueOnce(new Error('no line'));
  await shell.initiateWanted({ number: '120', video: false, callScreenCallId: 'screen' });
  expect(close).toHaveBeenCalledWith('screen');
  expect(notifications.publishError.mock.lastCall?.[1]).toEqual({
    key: 'app.dialout.callFailedTo',
    args: '120',
  });
});

function setUpScreens() {
  const loaded = Promise.withResolvers<void>();
  const openPopup = vi.fn(async (..._: unknown[]) => ({ close: vi.fn(), onClose() {} }));
  const openMyChatTimeline = vi.fn(async () => undefined);
  const openLink = vi.fn(() => true);
  const events = new ScreenEvents({
    layout: { awaitFullyLoaded: () => loaded.promise, openPopup },
    timelines: { openMyChatTimeline },
    awaitApiRecheck: async () => {},
    isLoggedIn: () => true,
    openLink,
  } as never);
  return { events, open: loaded.resolve, openPopup, openMyChatTimeline, openLink };
}

it('keeps what comes too early, and does it in its order', async () => {
  const { events, open, openLink, openMyChatTimeline } = setUpScreens();
  const done = [
    events.appLink('https://phone.example/?app=Timeline'),
    events.chatAction({ groupChat: false }),
  ];
  await Promise.resolve();
  expect(openLink).not.toHaveBeenCalled();
  open();
  await Promise.all(done);
  expect(openLink.mock.invocationCallOrder[0]).toBeLessThan(openMyChatTimeline.mock.invocationCallOrder[0]!);
});

it('asks for whom shared files are, five at the most, and before another device is let in', async () => {
  const { events, open, openPopup } = setUpScreens();
  open();
  const files = Array.from({ length: 7 }, (_, i) => ({
    name: `${i}.png`,
    mimeType: 'image/png',
    size: 1,
    base64: 'AA',
  }));
  await events.share({ files, room: false });
  expect(openPopup.mock.lastCall?.[1]).toBe('ShareAppComponent');
  expect(openPopup.mock.lastCall?.[3]).toMatchObject({ files: { length: 5 } });
  await events.appLink('linnet://phone.example/?loginUuid=abc');
  expect(openPopup.mock.lastCall?.slice(1)).toMatchObject(['LoginOtherDevice', {}, { loginUuid: 'abc' }]);
});
