import { afterEach, expect, it, vi } from 'vitest';
import { CallHistoryListResponse, HistoryCall } from '#api/messages/call-history';
import { clientPlatformLabel } from '#foundation/contract/client';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { ErrorReportRequest } from '#host/contract/windows';
import {
  ErrorReportServiceImpl,
  type ErrorReportSurroundings,
  getErrorReportHtmlUrl,
} from './error-report-service';
import { getVoipCallInfos, historyCallToDisplay, isLastKnownWebRtcCall } from './recent-calls';

afterEach(() => vi.useRealTimers());

const baseUrl = 'https://phone.example/';
const page = `${baseUrl}v2/frontend/assets/base/general/static/errorReportEN.html`;

function setUp(more: Partial<ErrorReportSurroundings> = {}, online = true) {
  const opened: string[] = [];
  const service = new ErrorReportServiceImpl({
    login: { baseUrl },
    api: { onConnectionReady: new DataEventDispatcher(online), metrics: { toString: () => '' } },
    language: () => 'en',
    logLines: () => ['first', 'second'],
    mayOfferCalls: () => true,
    getVoipCallInfos: async () => [{ id: '7', label: 'a call' }],
    openPage: (url) => opened.push(url) > 0,
    ...more,
  });
  return { service, opened };
}

it('shows log and calls on the page that the server has', async () => {
  const { service, opened } = setUp();
  await service.openErrorReportPage();
  expect(opened).toEqual([page]);
  expect(globalThis.errorReportData).toMatchObject({
    errorReportUrl: `${baseUrl}v2/api/errorReport`,
    logData: 'first\nsecond',
    apiStats: '-',
    voipCallOptionIds: ['7'],
    voipCallOptionLabels: ['a call'],
  });
});

it('has the call chosen that it is about, however old that is', async () => {
  const { service } = setUp();
  await service.openErrorReportPage(undefined, { id: '3', label: 'an old call' });
  expect(globalThis.errorReportData?.voipCallOptionIds).toEqual(['7', '3']);
  await service.openErrorReportPage(undefined, { id: '7', label: 'a call' });
  expect(globalThis.errorReportData?.voipCallOptionIds).toEqual(['7']);
});

it('leaves the page to the desktop application, which has the log of all windows', async () => {
  const requests: ErrorReportRequest[] = [];
  const windows = {
    createErrorReportWindow: async (request: ErrorReportRequest) => void requests.push(request),
  };
  const { service, opened } = setUp({ windows, mayOfferCalls: () => false });
  await service.openErrorReportPage();
  expect(opened).toEqual([]);
  const reportToUrl = `${baseUrl}v2/api/errorReport`;
  const uiStats = expect.stringMatching(/^Open for .*\nNever busy/);
  const clientVersion = clientPlatformLabel();
  const debugInfo = `Client version: ${clientVersion} UA ${navigator.userAgent}`;
  expect(requests).toEqual([
    { reportUrl: page, reportToUrl, voipCalls: [], clientVersion, debugInfo, apiStats: '-', uiStats },
  ]);
});

it.each<[string, Partial<ErrorReportSurroundings>, string]>([
  ['no server', { login: { baseUrl: undefined } }, "Can't determine error report HTML URL without base URL"],
  ['no log', { logLines: () => [] }, 'No log data'],
  ['a browser that opens nothing', { openPage: () => false }, 'Browser window error'],
])('tells the user about %s', async (_, more, message) => {
  const onError = vi.fn();
  await setUp(more).service.openErrorReportPage(onError);
  expect(onError).toHaveBeenCalledExactlyOnceWith(new Error(message));
});

it('asks for no calls while there is no connection', async () => {
  const ask = vi.fn();
  await setUp({ getVoipCallInfos: ask }, false).service.openErrorReportPage();
  expect(ask).not.toHaveBeenCalled();
  expect(globalThis.errorReportData?.voipCallOptionIds).toEqual([]);
});

it.each([
  ['https://a.example/', true, `${baseUrl}frontend/browser/`],
  ['https://a.example/v2/frontend/', true, `${baseUrl}v2/frontend/`],
  ['https://a.example/frontend/browser/', false, `${baseUrl}frontend/browser/`],
  ['http://localhost:8190/', false, 'http://localhost:8190/v2/frontend/'],
])('opened as %s, released %s: the page is in %s', (address, production, folder) => {
  const url = getErrorReportHtmlUrl(baseUrl, 'de', { address, production });
  expect(url).toBe(`${folder}assets/base/general/static/errorReportDE.html`);
});

const call = (id: number, more = {}) =>
  HistoryCall.of({ id, startTime: new Date(2026, 4, 3, 9, 5).getTime(), dialedNumber: '02|21', ...more });

it('offers the known calls, the latest last, and waits for them only a while', async () => {
  vi.useFakeTimers();
  const clock = {
    now: () => Date.now(),
    after: (msecs: number, run: () => void) => {
      const timer = setTimeout(run, msecs);
      return () => clearTimeout(timer);
    },
  };
  const options = { clock, since: 0, isKnown: ({ id }: HistoryCall) => id !== 2, german: true };
  const full = [call(3), call(2), call(1)];
  const answer = async () => CallHistoryListResponse.of({ full });
  const found = await getVoipCallInfos({ ...options, calls: { requestCallHistory: answer } });
  expect(found.map(({ id }) => id)).toEqual(['1', '3']);
  expect(vi.getTimerCount()).toBe(0);

  const never = () => new Promise<CallHistoryListResponse>(() => {});
  const late = getVoipCallInfos({ ...options, calls: { requestCallHistory: never } });
  vi.advanceTimersByTime(3000);
  expect(await late).toEqual([]);
  const refused = () => Promise.reject(new Error('refused'));
  expect(await getVoipCallInfos({ ...options, calls: { requestCallHistory: refused } })).toEqual([]);
});

it('names a call by who called whom', () => {
  expect(historyCallToDisplay(call(1), true)).toBe('03.05.2026 09:05 von Unknown nach 0221');
  expect(historyCallToDisplay(call(1), false)).toBe('03/05/2026 09:05 from Unknown to 0221');
});

it.each([
  [0, false],
  [600, true],
  [-600, true],
])('with clocks %s ms apart, a call 1500 ms off is known: %s', (delta, known) => {
  const past = { callId: 'server-id', startTime: 10_000, endTime: 20_000 };
  expect(isLastKnownWebRtcCall(past, [{ callId: 'own-id', startMs: 11_500, endMs: 18_500 }], delta)).toBe(
    known,
  );
});
