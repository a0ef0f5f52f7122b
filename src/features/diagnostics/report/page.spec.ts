import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const folder = 'src/assets/base/general/static/';
const script = readFileSync(`${folder}errorReport.js`, 'utf8');
const pages = {
  de: readFileSync(`${folder}errorReportDE.html`, 'utf8'),
  en: readFileSync(`${folder}errorReportEN.html`, 'utf8'),
};

const element = <T extends HTMLElement = HTMLTextAreaElement>(id: string) => document.getElementById(id) as T;
const button = () => element<HTMLButtonElement>('sendButton1');

const report = {
  errorReportUrl: 'https://phone.example/v2/api/errorReport',
  errorReportSentUrl: 'https://phone.example/',
  clientVersion: 'Web 1.2.3',
  logData: 'the log',
  apiStats: 'api',
  uiStats: 'ui',
  debugInfo: 'debug',
  voipCallId: null as number | null,
  voipCallDescription: null as string | null,
  voipCallOptionIds: [] as string[],
  voipCallOptionLabels: [] as string[],
};

const post = vi.fn<(url: string, init: { body: URLSearchParams }) => Promise<Response>>();

beforeEach(() => {
  vi.useFakeTimers();
  post.mockReset().mockImplementation(async () => new Response(''));
  vi.stubGlobal('fetch', post);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function open(data?: Partial<typeof report>, language: keyof typeof pages = 'en') {
  const page = new DOMParser().parseFromString(pages[language].replace(/<link.*>/, ''), 'text/html');
  document.body.replaceChildren(...page.body.children);
  for (const { name, value } of page.body.attributes) document.body.setAttribute(name, value);
  vi.stubGlobal('opener', { errorReportData: data && { ...report, ...data } });
  new Function(script)();
  vi.advanceTimersByTime(500);
}

function comment(text: string) {
  element('comment').value = text;
  element('comment').dispatchEvent(new Event('input'));
}

it.each(Object.entries(pages))('the page %s admits its script and no other', (_, page) => {
  const hash = `sha256-${createHash('sha256').update(script).digest('base64')}`;
  expect(page).toContain(`script-src '${hash}'`);
  expect(page).toContain(`integrity="${hash}"`);
});

it('sends what somebody has written before the script was there', () => {
  open();
  element('comment').value = 'It rang twice';
  new Function(script)();
  expect(button().disabled).toBe(false);
});

it('sends what it shows, once there is a comment', async () => {
  open({ voipCallOptionIds: ['1', '2'], voipCallOptionLabels: ['older', 'latest'] }, 'de');
  const select = element<HTMLSelectElement>('voipCallOptionsSelect');
  expect([...select.options].map(({ text }) => text)).toEqual(['Keine Auswahl', 'latest', 'older']);
  comment('   ');
  expect(button().disabled).toBe(true);
  comment('It rang twice');
  button().click();
  await vi.advanceTimersByTimeAsync(0);

  const [url, { body }] = post.mock.lastCall!;
  expect(url).toBe(report.errorReportUrl);
  const { log, ...fields } = Object.fromEntries(body);
  expect(fields).toEqual({
    comment: 'It rang twice',
    lang: 'en',
    errorReportSentUrl: report.errorReportSentUrl,
    clientVersion: report.clientVersion,
  });
  expect(log).toMatch(
    /^the log\n\n\nAPI-Stats: {2}- .*\n\napi\n\n\nUI-Stats: - .*\n\nui\n\n\nDebug Info: - /,
  );
  expect(log).toMatch(/\n\nVoipCallId:2$/);
  const headings = log?.split('\n').filter((line) => line.endsWith(' - -'));
  expect(headings?.map(({ length }) => length)).toEqual([95, 95, 95]);
  expect(element('result').textContent).toBe('Ihr Bericht wurde erhalten.');
});

it('waits for data that come late', () => {
  open();
  vi.advanceTimersByTime(5000);
  expect(element('log').value).toMatch(/^Loading\.+$/);
  vi.stubGlobal('opener', { errorReportData: report });
  vi.advanceTimersByTime(500);
  expect(element('log').value).toBe('the log');
  expect(element('voipCallOptions').hidden).toBe(true);
});

it('sends by itself where a call was reported', async () => {
  open({ voipCallId: 9, voipCallDescription: 'No sound' });
  await vi.advanceTimersByTimeAsync(500);
  expect(post.mock.lastCall?.[1].body.get('comment')).toBe('No sound');
  expect(post.mock.lastCall?.[1].body.get('log')).toMatch(/VoipCallId:9$/);
});

it.each<[string, () => Promise<Response>, string]>([
  [
    'refuses',
    async () => new Response('full', { status: 500, statusText: 'Broken' }),
    'HTTP 500 Broken - full',
  ],
  [
    'says nothing more',
    async () => new Response('', { status: 500, statusText: 'Broken' }),
    'HTTP 500 Broken',
  ],
  ['is away', () => Promise.reject(new TypeError('Failed to fetch')), 'TypeError Failed to fetch'],
])('says so when the server %s', async (_, answer, reason) => {
  post.mockImplementation(answer);
  open({});
  comment('It broke');
  button().click();
  await vi.advanceTimersByTimeAsync(0);
  expect(element('result').textContent).toBe(`An error occurred. ${reason}`);
  expect(element('result').className).toBe('failed');
});
