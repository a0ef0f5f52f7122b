import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { englishTexts } from '#ui/widgets/testing';
import { type CallList, noActions } from '../contract/call-model';
import { CallControlService } from '../contract/calls';
import { DialpadAppComponent } from './dialpad-app.component';
import { dtmfFrequencies } from './dtmf-tone';

afterEach(() => TestBed.resetTestingModule());

async function setUp(canSendDtmf?: boolean, fieldIds = ['a', 'app.globalSearch']) {
  const received: unknown[] = [];
  const field = (appId: string) => ({
    appId,
    instance: { insertAtCursor: (...args: unknown[]) => received.push([appId, ...args]) },
  });
  const call = { callActionInfo: { ...noActions, currentWebRtcCall: true, canSendDtmf } };
  const ownActiveCalls = new DataEventDispatcher({
    calls: canSendDtmf === undefined ? [] : [call],
  } as unknown as CallList);
  const sendDtmf = vi.fn(async () => {});
  const app = new Proxy({}, { get: () => () => {} });
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: AppRef, useValue: app },
      { provide: CallControlService, useValue: { ownActiveCalls, sendDtmf } },
      {
        provide: LayoutManager,
        useValue: {
          getAllAppRefs: () => [{ instance: {} }, ...fieldIds.map(field)],
          getAppRefsByType: () => [],
        },
      },
    ],
  });
  await TestBed.createComponent(DialpadAppComponent).whenStable();
  fireEvent.click(screen.getByRole('button', { name: '5' }));
  return { received, sent: sendDtmf.mock.calls.map((args: unknown[]) => args[1]) };
}

it.each<[string, Parameters<typeof setUp>, object]>([
  ['the search without a call', [], { received: [['app.globalSearch', '5', true]], sent: [] }],
  ['the call that takes it', [true], { received: [['app.globalSearch', '*', false]], sent: ['5'] }],
  ['the search when the call takes no keys', [false, ['a']], { received: [['a', '5', true]], sent: [] }],
  ['nowhere without a field', [undefined, []], { received: [], sent: [] }],
])('a key goes to %s', async (_where, args, expected) => {
  expect(await setUp(...args)).toEqual(expected);
});

it('knows the tones of single keys only', () => {
  const keys = ['1', '6', '0', '#', 'A', '12', ''];
  expect(keys.map(dtmfFrequencies)).toEqual([[697, 1209], [770, 1477], [941, 1336], [941, 1477], [], [], []]);
});
