import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { UserRight } from '#api/messages/roles';
import { systemClock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { CallInitiationHelper } from './call-initiation-helper';
import { OneClickCallService } from './one-click-call-service';

describe('placing a call', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  function setUp() {
    const requests: PromiseWithResolvers<void>[] = [];
    const initiateCall = vi.fn(() => {
      requests.push(Promise.withResolvers());
      return requests.at(-1)!.promise;
    });
    const publishError = vi.fn();
    const showPermissions = vi.fn();
    const publishWarn = vi.fn(() => 'id');
    const helper = new CallInitiationHelper({
      calls: { initiateCall },
      notifications: { publishError, publishWarn, remove: vi.fn() },
      clock: systemClock,
      isEmergency: (number) => number === '112',
      showPermissions,
    });
    const news: string[] = [];
    const tell = (text: string) => () => void news.push(text);
    const call = (number: string, type?: 'Audio' | 'Video') =>
      helper.call(number, {
        type,
        started: tell('started'),
        success: tell('success'),
        refusal: tell('refusal'),
      });
    return { helper, call, requests, news, publishError, publishWarn, showPermissions };
  }

  it('leads to the permissions when the microphone is blocked', async () => {
    const { call, requests, publishError, showPermissions } = setUp();
    call('12');
    requests[0]!.reject(RejectionReason.from('no', { titleKey: 'error.media.accessMic.notAllowed' }));
    await vi.advanceTimersByTimeAsync(0);
    const [, , buttons] = publishError.mock.lastCall!;
    expect(buttons).toMatchObject([{ run: showPermissions }]);
  });

  it('waits for the one before, though not for ever', async () => {
    const { helper, call, requests, news } = setUp();
    call('12');
    call('13');
    expect(news.splice(0)).toEqual(['started', 'refusal']);
    requests[0]!.resolve();
    await vi.advanceTimersByTimeAsync(0);
    call('13');
    expect(news.splice(0)).toEqual(['success', 'started']);

    await vi.advanceTimersByTimeAsync(2000);
    call('14');
    // The end of the old attempt says nothing about the new one.
    requests[1]!.resolve();
    await vi.advanceTimersByTimeAsync(0);
    expect([news, helper.waiting.value]).toEqual([['started', 'success'], 'initiate']);
  });

  it('calls nobody twice while the server takes its time, and says that it is under way', async () => {
    const { call, requests, publishWarn } = setUp();
    call('12');
    await vi.advanceTimersByTimeAsync(3000);
    call('12');
    expect(publishWarn.mock.lastCall).toEqual([[{ key: 'app.dialout.underWay' }]]);
    call('13');
    expect(requests).toHaveLength(2);
  });

  it('dials once for a double click, however quickly the server takes the call', async () => {
    const { call, requests, news } = setUp();
    const press = async (number: string, later: number) => {
      call(number);
      requests.at(-1)!.resolve();
      await vi.advanceTimersByTimeAsync(later);
      return news.splice(0).filter((text) => text !== 'success');
    };
    expect(await press('12', 200)).toEqual(['started']);
    expect(await press('12', 0)).toEqual(['refusal']);
    expect(await press('13', 0)).toEqual(['started']);
    expect(await press('13', 1000)).toEqual(['refusal']);
    expect(await press('13', 0)).toEqual(['started']);
  });

  it('never holds back a call for help, save for a second press', async () => {
    const { call, requests, news, publishWarn } = setUp();
    call('12');
    call('112');
    call('112');
    expect(news.splice(0)).toEqual(['started', 'started', 'refusal']);
    for (const { reject } of requests) reject(new Error('No microphone'));
    await vi.advanceTimersByTimeAsync(0);
    news.length = 0;
    call('112');
    expect(news).toEqual(['started']);
    expect(publishWarn).not.toHaveBeenCalled();
  });

  it('does not repeat at once what has failed, and says so', async () => {
    const { call, requests, news, publishError, publishWarn } = setUp();
    call('12', 'Video');
    requests[0]!.reject(new Error('No camera'));
    await vi.advanceTimersByTimeAsync(0);
    expect(publishError).toHaveBeenCalledWith(expect.any(Error), {
      key: 'app.dialout.callFailedTo',
      args: '12',
    });
    call('12', 'Video');
    expect(publishWarn).toHaveBeenCalledTimes(1);
    call('12', 'Audio');
    requests[1]!.resolve();
    await vi.advanceTimersByTimeAsync(10_000);
    call('12', 'Video');
    expect(news).toEqual(['started', 'refusal', 'refusal', 'started', 'success', 'started']);
  });

  it('needs a number, and bears a screen that fails', async () => {
    const { helper, call, requests, news } = setUp();
    call('  ');
    expect([news, requests]).toEqual([['refusal'], []]);
    const fail = () => {
      throw new Error('The screen has gone');
    };
    helper.call('12', { started: fail, success: fail });
    requests[0]!.resolve();
    await vi.advanceTimersByTimeAsync(0);
    expect(helper.waiting.value).toBeUndefined();
  });
});

it('dials with one click for those who cannot choose, unless somebody decides otherwise', () => {
  const events = new Map<string, DataEventDispatcher<unknown>>();
  const dataEvent = ({ key, defaultValue }: StoredSettingInfo<unknown>) => {
    const event = Object.assign(new DataEventDispatcher(defaultValue), { destroy: () => {} });
    events.set(key, event);
    return event;
  };
  const configs = new DataEventDispatcher<readonly unknown[]>([]);
  const onRights = new DataEventDispatcher<ReadonlySet<UserRight>>(new Set());
  const rights = { onRights, hasRight: (right: UserRight) => !!onRights.value?.has(right) };
  const service = new OneClickCallService({ dataEvent } as never, configs, rights as never);
  const seen: boolean[] = [];
  service.oneClickCall.on((on) => void seen.push(on));
  configs.trigger([{}]);
  configs.trigger([]);
  onRights.trigger(new Set(['EditOwnVoipProfiles']));
  events.get('one-click-call')!.trigger(true);
  events.get('one-click-call')!.trigger(false);
  expect(seen).toEqual([true, false, true, false, true, false]);
});
