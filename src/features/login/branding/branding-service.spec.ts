import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { CustomBrandingService } from './branding-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Files = Record<string, string | number | undefined>;

interface Options {
  readonly baseUrl?: string;
  readonly defaultUrl?: string;
  readonly stored?: string;
  readonly status?: string;
  readonly pageOrigin?: string;
}

function setUp(files: Files, options: Options = {}) {
  const saved = new Map([['custom-branding-info', options.stored ?? '']]);
  const onLoggedInChanged = new DataEventDispatcher(options.status);
  const user = new DataEventDispatcher<{ userTenantId?: number }>();
  const login = { baseUrl: options.baseUrl, onLoggedInChanged, user };
  const fetch = vi.fn(async (url: string) => {
    const file = files[url] ?? 404;
    return typeof file === 'number' ? new Response('', { status: file }) : new Response(file);
  });
  const service = new CustomBrandingService({
    login,
    fetch,
    clock: systemClock,
    pageOrigin: options.pageOrigin,
    defaultUrl: new DataEventDispatcher(options.defaultUrl),
    storage: {
      addStorageProperty: () => {},
      getValue: (name: string) => saved.get(name) ?? '',
      setProperty: (name: string, value: string) => saved.set(name, value),
    },
  } as never);
  const logIn = (userTenantId: number) => {
    onLoggedInChanged.trigger('Authenticated');
    user.trigger({ userTenantId });
  };
  return { service, logIn, asked: () => fetch.mock.calls.map(([url]) => url), saved, onLoggedInChanged };
}

const base = 'https://phone.example/';
const general = `${base}v2/branding/branding.json`;
const tenant = `${base}v2/branding/branding-7.json`;
const start = { baseUrl: base, status: 'NotLoggedIn' };

it.each<[string, Files, object]>([
  ['of the tenant', { [general]: '{"css":"general"}', [tenant]: '{"css":"own"}' }, { css: 'own' }],
  [
    'of the server, when the tenant has none',
    { [general]: '{"css":"general"}', [tenant]: '{ }' },
    { css: 'general' },
  ],
  ['of the tenant, when the server has none', { [tenant]: '{"css":"own"}' }, { css: 'own' }],
  [
    'of the server, when the tenant has some other page',
    { [general]: '{"css":"general"}', [tenant]: '{"a":1}' },
    { css: 'general' },
  ],
])('shows the branding %s', async (_, files, expected) => {
  const { service, logIn, asked } = setUp(files, { baseUrl: base });
  logIn(7);
  await vi.runAllTimersAsync();
  expect(service.onCustomBranding.value).toEqual(expected);
  expect(asked()).toEqual([general, tenant]);
});

it('shows nobody the look of another company', async () => {
  const files = { [general]: '{"css":"general"}', [tenant]: '{"css":"own"}' };
  const { service, logIn } = setUp(files, start);
  const seen: unknown[] = [];
  for (const id of [7, 8, 7]) {
    logIn(id);
    await vi.runAllTimersAsync();
    seen.push(service.onCustomBranding.value?.css);
  }
  expect(seen).toEqual(['own', 'general', 'own']);
});

it('keeps the look of a company through a start that finds its user logged in', async () => {
  const files = { [general]: '{"css":"general"}', [tenant]: '{"css":"own"}' };
  const { service, logIn } = setUp(files, { baseUrl: base, stored: '{"css":"own"}' });
  const seen: unknown[] = [];
  service.onCustomBranding.on(({ css }) => seen.push(css));
  await vi.runAllTimersAsync();
  logIn(7);
  await vi.runAllTimersAsync();
  expect(seen).toEqual(['own']);
});

it('shows the last look at once, and keeps trying while the server fails', async () => {
  const { service, asked } = setUp({ [general]: 500 }, { ...start, stored: '{"css":"last"}' });
  expect(service.onCustomBranding.value).toEqual({ css: 'last' });
  await vi.advanceTimersByTimeAsync(6 * 2500 - 1);
  expect(asked()).toHaveLength(6);
  expect(service.onCustomBranding.value).toEqual({ css: 'last' });
  await vi.runAllTimersAsync();
  expect(asked()).toHaveLength(7);
  expect(service.onCustomBranding.value).toEqual({});
});

it.each([
  ['damaged', '{"css":', {}],
  ['some other answer', '{"error":"none"}', { css: 'last' }],
])('treats a file that is %s as it deserves', async (_, file, expected) => {
  const { service } = setUp({ [general]: file }, { ...start, stored: '{"css":"last"}' });
  await vi.runAllTimersAsync();
  expect(service.onCustomBranding.value).toEqual(expected);
});

it.each(['phone.example', 'http://phone.example', 'https://phone.example/'])(
  'asks the configured server %s while no other is known, always safely',
  async (defaultUrl) => {
    const { asked } = setUp({}, { defaultUrl });
    await vi.runAllTimersAsync();
    expect(asked()).toEqual([general]);
  },
);

it('forgets the last look when there is no server at all', () => {
  const { service, onLoggedInChanged, saved } = setUp({}, { stored: '{"css":"last"}' });
  onLoggedInChanged.trigger('NotLoggedIn');
  expect(service.onCustomBranding.value).toEqual({});
  expect(saved.get('custom-branding-info')).toBe('{}');
});

it('never lets the server of a link dress the page, whoever it says is logged in', async () => {
  const files = { [general]: '{"css":"login-server{display:none}"}' };
  const options = { ...start, stored: '{"css":"company"}', pageOrigin: 'https://company.example' };
  const { service, logIn, asked, saved } = setUp(files, options);
  await vi.runAllTimersAsync();
  logIn(0);
  await vi.runAllTimersAsync();
  expect([service.onCustomBranding.value, asked()]).toEqual([{}, []]);
  expect(saved.get('custom-branding-info')).toBe('{"css":"company"}');
});
