import { describe, expect, it } from 'vitest';
import { ApiBaseUrlNormalizer, webSocketUrl } from './base-url';
import { TransportMethodHelper } from './settings';

describe('names of transports', () => {
  it.each([
    ['websocket', ['websocket']],
    [
      ['websocket', 'pigeon', 'websocketprotobuf'],
      ['websocket', 'websocketprotobuf'],
    ],
    ['WebSocket', undefined],
    [[], undefined],
    [7, undefined],
    [undefined, undefined],
  ])('%j means %j', (names, methods) => {
    expect(TransportMethodHelper.getTransporMethodsFromStrs(names)).toEqual(methods);
  });
});

describe('the base address', () => {
  const page = { origin: 'https://example.test:8191', pathname: '/app/' };

  it.each([
    ['http://localhost:8190/', 'http://localhost:8190/v2/api/'],
    ['http://localhost:8190/v2/api', 'http://localhost:8190/v2/api/'],
    ['tqs://example.test', 'tqs://example.test/v2/api/'],
    ['/phone', 'https://example.test:8191/phone/v2/api/'],
    ['localhost:8190', 'https://example.test:8191/app/localhost:8190/v2/api/'],
  ])('%s becomes %s', (url, normalized) => {
    expect(ApiBaseUrlNormalizer(url, page)).toBe(normalized);
  });

  it.each([[undefined], [''], ['??'], ['/relative without a page']])('%s is refused', (url) => {
    expect(() => ApiBaseUrlNormalizer(url, undefined)).toThrow('server address');
  });

  it.each([
    ['http://a/', 'ws://a/'],
    ['https://a/', 'wss://a/'],
    ['tqs://a/', 'wss://a/'],
    ['tq://a/', 'ws://a/'],
  ])('%s opens its sockets at %s', (url, socket) => {
    expect(webSocketUrl(url)).toBe(socket);
  });
});
