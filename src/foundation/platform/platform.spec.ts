import { afterEach, describe, expect, test } from 'vitest';
import { type Feature, featureIsEnabled, globalConfigurationFlag } from './flags';
import { clientUuidFrom, MobileNativeHelper } from './shell';
import { isQueryParameterTrue, UrlHelper } from './url';

test.each([
  ['?windowtype=tq&clientUuid=abc', 'clientUuid', 'abc'],
  ['?windowtype=tq&clientUuid=abc', 'uuid', undefined],
  ['?a=%C3%A4+b&c', 'a', '%C3%A4+b'],
  ['?a=', 'a', ''],
  ['a=1', 'a', '1'],
  ['?a=x?b=1&c', 'a', 'x?b=1'],
  [undefined, 'a', undefined],
])('in the query %s, %s is %s', (query, name, value) => {
  expect(UrlHelper.extractQueryStringParameter(query, name)).toBe(value);
});

test.each([
  ['?xnoInsets=0&noInsets=1', true],
  ['?noInsets=TRUE', true],
  ['?noInsets=t', true],
  ['?noInsets=yes', false],
  ['?noInsets=', false],
])('%s reads as %s', (query, expected) => {
  expect(isQueryParameterTrue(query, 'noInsets')).toBe(expected);
});

test('a decoded query holds the last value of each name', () => {
  expect(UrlHelper.decodeQueryStringToObject('a=1+2&b=%C3%A4&a=3&c&d=x=y')).toEqual({
    a: '3',
    b: 'ä',
    c: '',
    d: 'x=y',
  });
});

describe('a flag', () => {
  afterEach(() => {
    globalThis.globalConfiguration = undefined;
  });

  test.each([
    ['?protobuf=false', {}, false],
    ['?xprotobuf=false', {}, true],
    ['?protobuf=FALSE', {}, true],
    ['?protobuf=FALSE', { protobuf: 0 }, false],
    ['', { protobuf: null }, true],
    ['?protobuf=true', { protobuf: false }, true],
  ])('that is on by default, with %s and %o, is %s', (query, configuration, expected) => {
    globalThis.globalConfiguration = configuration;
    expect(globalConfigurationFlag('protobuf', true, query)).toBe(expected);
  });

  const tour: Feature = { name: 'tour', cmdLine: true, production: true, domains: ['Berg.example', ''] };
  test.each<[string, Feature | undefined, string, boolean, string | undefined, boolean]>([
    ['no feature', undefined, '', true, undefined, false],
    ['switched off by the address', tour, '?tour=false', true, 'berg.example', false],
    ['on in production', tour, '', true, undefined, true],
    ['not made for development', tour, '', false, undefined, false],
    ['on for a domain', tour, '', false, 'phone.BERG.example', true],
    ['off for other domains', tour, '', false, 'keller.example', false],
  ])('of a feature: %s', (_, feature, query, production, domain, expected) => {
    expect(featureIsEnabled(feature, query, production, domain)).toBe(expected);
  });
});

test('the host names the installation last among the arguments of a window', () => {
  expect(clientUuidFrom(['uuid=1', '--x', 'uuid=2', 'UUID=3'])).toBe('2');
  expect(clientUuidFrom(undefined)).toBeUndefined();
});

test('only in the iOS shell links get its schemes, and lose them before they leave it', () => {
  const text = 'See https://a.example and http://b.example';
  const inShell = 'See tqs://a.example and tq://b.example';
  expect(MobileNativeHelper.replaceNativeUrls(text, true)).toBe(inShell);
  expect(MobileNativeHelper.fixNativeUrls(inShell, true)).toBe(text);
  expect(MobileNativeHelper.fixNativeUrls(inShell)).toBe(inShell);
});
