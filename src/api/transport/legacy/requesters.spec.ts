import { describe, expect, it, vi } from 'vitest';
import type { SocketHandlers } from '../platform';
import { TestServer } from '../testing';
import { installRequesters } from './requesters';

function setUp(urls: string[] = ['http://server.test/a']) {
  const { clock, platform } = new TestServer();
  const scripts: { src: string; async: boolean; remove(): void }[] = [];
  const sockets: { url: string; sent: unknown[]; handlers: SocketHandlers }[] = [];
  const page = {
    createElement: () => ({ src: '', async: false, remove: vi.fn() }),
    head: { append: (script: (typeof scripts)[number]) => void scripts.push(script) },
  };
  const openSocket: typeof platform.openSocket = (url, _protocol, handlers) => {
    const sent: unknown[] = [];
    sockets.push({ url, sent, handlers });
    return { send: (frame) => sent.push(frame), close: vi.fn() };
  };
  const requesters = installRequesters({ ...platform, openSocket }, page, {});
  const data = vi.fn();
  const reconnect = vi.fn();
  const fallback = vi.fn();
  const nextUrl = (next: boolean) => {
    if (next) urls.shift();
    return urls[0];
  };
  return { clock, scripts, sockets, requesters, data, reconnect, fallback, nextUrl };
}

describe('loading scripts', () => {
  it('hands on what the script says', () => {
    const { scripts, requesters, data, nextUrl } = setUp();
    const { JsonpRequester } = requesters;
    const requests = JsonpRequester.create(nextUrl, data);
    requests.send({ q: 'a b' });
    expect(scripts[0]?.src).toBe(
      'http://server.test/a?q=a+b&callback=Orvane.JsonpRequester.callback&counter=1&maxcount=1',
    );
    JsonpRequester.callback?.start();
    JsonpRequester.callback?.data({ n: 1 });
    JsonpRequester.callback?.success();
    expect([scripts[0]?.src, data.mock.calls]).toEqual(['', [[true, undefined, { n: 1 }]]]);

    requests.send({});
    JsonpRequester.callback?.error('refused');
    expect(data).toHaveBeenLastCalledWith(false, 'refused');
    expect(scripts[0]?.remove).toHaveBeenCalled();
  });

  it('gives up after 30 s without a sign of life', async () => {
    const { clock, requesters, data, nextUrl } = setUp();
    requesters.JsonpRequester.create(nextUrl, data).send({});
    await clock.pass(29_000);
    requesters.JsonpRequester.callback?.keepalive();
    await clock.pass(30_000);
    expect(data).not.toHaveBeenCalled();
    await clock.pass(2000);
    await clock.pass(60_000);
    expect(data.mock.calls).toEqual([[false, { error: true, errorMessage: 'Timeout' }]]);
  });
});

describe('asking over a socket', () => {
  it('sends when the socket is open, and then tries one address after the other', () => {
    const { sockets, requesters, data, reconnect, fallback, nextUrl } = setUp(['ws://a', 'ws://b']);
    const watched = vi.fn();
    requesters.Debug.registerCallback(watched);
    const requests = requesters.Requester.create(nextUrl, data, reconnect, fallback);
    requests.send({ n: 1 });
    expect(sockets[0]?.sent).toEqual([]);
    sockets[0]?.handlers.opened();
    sockets[0]?.handlers.received('answer');
    expect([sockets[0]?.sent, data.mock.calls]).toEqual([['{"n":1}'], [[true, undefined, 'answer']]]);

    sockets[0]?.handlers.closed(1006, '');
    expect(reconnect.mock.calls).toEqual([[false]]);
    requests.send({ n: 2 });
    sockets[0]?.handlers.received('late');
    sockets[1]?.handlers.closed(1006, '');
    expect([sockets[1]?.url, data.mock.calls.length, fallback.mock.calls.length]).toEqual(['ws://b', 1, 1]);
    expect(watched.mock.lastCall?.[0]).toMatchObject({ 'Fallback from WebSocket reason': 'tried all urls' });
  });
});

it('the last resort is a plain request', async () => {
  const { clock, requesters, data, reconnect, fallback } = setUp();
  const requests = requesters.FallBackRequester.create(
    () => 'http://server.test/x/y/z',
    data,
    reconnect,
    fallback,
  );
  requests.send({});
  requests.abort();
  requests.send({});
  await clock.pass(10);
  expect(data.mock.calls).toEqual([[true, undefined, { success: true }]]);
});
