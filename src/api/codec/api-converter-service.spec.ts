import { describe, expect, it } from 'vitest';
import { AdvancedQueryList, DaoQueryRequest, DaoResponse, EntityDisplay } from '../messages/data-access';
import { AnsweringMachine, BridgeDevice, Device } from '../messages/devices';
import {
  Cancel,
  ErrorMessage,
  Query,
  QueryBuilder,
  QueryContent,
  QueryContentBuilder,
  Response,
} from '../messages/envelope';
import { MfaAuthenticationQueryContent } from '../messages/login-flow';
import { ApiConverterService } from './api-converter-service';
import { readJson, writeJson } from './json';

const converter = new ApiConverterService();
const asWritten = (message: unknown): unknown => JSON.parse(converter.toJsonStr(message));

describe('the envelope', () => {
  it.each([
    [
      Object.assign(
        QueryBuilder.subscribe('/mfa/auth', MfaAuthenticationQueryContent.of({ solution: '42' })),
        {
          queryId: '7_12',
        },
      ),
      {
        id: '7_12',
        p: '/mfa/auth',
        sub: true,
        l: true,
        c: {
          t: 'MfaAuthenticationQueryContent',
          selectAuthMethodId: null,
          solution: '42',
          trustDevice: false,
        },
      },
    ],
    [QueryContentBuilder.contentChunk('text'), { id: null, l: false, c: 'text' }],
    [Cancel.of({ queryId: '7' }), { id: '7', cancel: 1 }],
    [
      Response.of({ queryId: 7, status: 'Error', content: 'No sipphones' }),
      { id: 7, st: 'E', sub: false, l: true, c: 'No sipphones' },
    ],
    [
      ErrorMessage.of({ queryId: '7', error: 'BLOCKED' }),
      { id: '7', error: 'BLOCKED', msg: null, l: true, t: 'ErrorMessage' },
    ],
  ])('%s', (message, json) => {
    expect(asWritten(message)).toEqual(json);
    expect(converter.fromJson(json)).toStrictEqual(message);
  });

  it('takes numbers for flags, as some servers write them', () => {
    expect(converter.fromJson({ id: '1', p: '/a', l: 0, sub: 1 })).toStrictEqual(
      Query.of({ queryId: '1', path: '/a', last: false, subscribe: true }),
    );
  });

  it('is not looked for inside of a content', () => {
    const read = converter.fromJson({ id: '1', l: true, c: { p: '/admin', id: '2' } });
    expect(read).toStrictEqual(QueryContent.of({ queryId: '1' }));
  });
});

describe('reading', () => {
  it.each([
    ['missing keys leave the defaults', {}, { maximumMessageLengthMsec: 300_000, name: '', sendMail: true }],
    [
      'null counts as 0 and false, or as a missing text',
      { maximumMessageLengthMsec: null, na: null, sendMail: null },
      { maximumMessageLengthMsec: 0, name: '', sendMail: false },
    ],
    [
      'values of a wrong shape count as null',
      { maximumMessageLengthMsec: [], na: {}, ts: 'x', td: 5, lma: 'never' },
      { maximumMessageLengthMsec: 0, name: '', teamsIds: undefined, timedDialplans: undefined },
    ],
  ])('%s', (_name, json, fields) => {
    expect(readJson(AnsweringMachine, json)).toMatchObject(fields);
  });

  it('finds the class by the tag, and falls back to the base', () => {
    const read = [{ e: 'BridgeDevice', id: 1 }, { e: 'NewerDevice', id: 2 }, { id: 3 }].map((json) =>
      readJson(Device, json),
    );
    expect(read).toStrictEqual([BridgeDevice.of({ id: 1 }), Device.of({ id: 2 }), Device.of({ id: 3 })]);
  });

  it('does not take an ordinary field for a type tag, nor a message of a later server for one without a tag', () => {
    expect(converter.fromJson({ dr: true, e: [1] })).toBeUndefined();
    expect(converter.fromJson({ t: 'SomethingNew', id: 5, error: 'Busy' })).toBeUndefined();
  });

  it('takes a list of contents one by one', () => {
    const json = { id: '1', st: 'S', sub: false, l: true, c: [{ e: 'Device', id: 7 }, 'text'] };
    const answer = Response.of({ queryId: '1', status: 'Success', content: [Device.of({ id: 7 }), 'text'] });
    expect(converter.fromJson(json)).toStrictEqual(answer);
    expect(converter.fromJson(asWritten(answer))).toStrictEqual(answer);
  });

  it('reads access rights by their codes', () => {
    const response = readJson(DaoResponse, { ar: 'ReadWrite', ars: { 12: 'WD' } });
    expect(response?.acessRights).toEqual(new Map([['12', 'ReadWriteDelete']]));
    expect(response?.globalAccessRight).toBeUndefined();
  });
});

describe('writing', () => {
  it('leaves out what is absent, but for texts, numbers and flags', () => {
    expect(asWritten(new DaoQueryRequest())).toEqual({
      tag: 0,
      qw: false,
      qa: false,
      ed: false,
      ec: false,
      sq: null,
      mr: 0,
      fr: 0,
      cfr: false,
      od: false,
      ecu: false,
      t: 'DaoQueryRequest',
    });
    expect(Object.keys(asWritten(new DaoQueryRequest()) as object).at(-1)).toBe('t');
  });

  it.each(['"a\\b"', 'a\r\n\u0001', 'ä \u2028 😀', '\ud800'])('keeps the text %j', (name) => {
    expect(asWritten(Device.of({ name }))).toMatchObject({ na: name });
  });

  it('finds each field, whatever has been done to the message', () => {
    const device = new Device();
    Reflect.deleteProperty(device, 'name');
    Object.assign(device, { extra: 1, name: 'Desk' });
    expect(asWritten(device)).toEqual(asWritten(Device.of({ name: 'Desk' })));
  });

  it('refuses what is no member of an enumeration', () => {
    const display = EntityDisplay.of({ rights: 'All' as never });
    expect(() => converter.toJsonStr(display)).toThrow('Unknown enum value of AccessRight: All');
    expect(converter.toJsonStr(new EntityDisplay())).toContain('"id":null');
  });

  it('knows plain values, lists, maps and objects with a form of their own', () => {
    expect(converter.toJsonStr(undefined)).toBe('null');
    expect(converter.toJsonStr([new Map([['a', new Set([1])]]), { toJson: () => 'b' }])).toBe(
      '[{"a":[1]},"b"]',
    );
    expect(() => converter.toJsonStr({ a: 1 })).toThrow('only available for api classes');
  });
});

it('refuses messages that are nested without end, and goes on afterwards', () => {
  const loop = new AdvancedQueryList();
  loop.queryLists = [loop];
  let json = {};
  for (let i = 0; i < 10_000; i++) json = { queryLists: [json] };

  for (let i = 0; i < 3; i++) {
    expect(() => writeJson(loop)).toThrow('nested too deeply');
    expect(() => readJson(AdvancedQueryList, json)).toThrow('nested too deeply');
  }
  expect(readJson(AdvancedQueryList, { and: true })?.and).toBe(true);
});
