import { describe, expect, it } from 'vitest';
import { CustomFieldDefinitions } from '../messages/custom-fields';
import { AdvancedQueryField, DaoUpdateResponse, FieldErrors, UpdateErrors } from '../messages/data-access';
import { Device, Fax, SipPhone } from '../messages/devices';
import { Cancel, EmptyLastMessage, ErrorMessage, Query, QueryContent, Response } from '../messages/envelope';
import { MfaAuthenticationSentCodeStateResponseContent } from '../messages/login-flow';
import { User, UserRow } from '../messages/users';
import { readMessage, writeMessage } from './binary';
import type { Message, MessageClass } from './message';
import { ProtobufApiMessageConverter } from './protobuf-api-message-converter';
import { sampleOf } from './testing';
import { Reader, Writer } from './wire';

const converter = new ProtobufApiMessageConverter();
const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const bytes = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(' ', ''), 'hex'));

const read = <T extends Message>(type: MessageClass<T>, text: string) =>
  readMessage(type, new Reader(bytes(text)), bytes(text).length) as T | undefined;

function write(message: Message): string {
  const to = new Writer();
  writeMessage(to, message);
  return hex(to.finish());
}

describe('the envelope', () => {
  it.each([
    [Query.of({ queryId: '7', path: '/a' }), '1a 11 1a0a 1206 12022f61 1800 2801 2203 0a0137'],
    [Response.of({ queryId: 7, status: 'Error' }), '1a 0e 1a08 1a04 1800 1002 2801 2202 100e'],
    [QueryContent.of({ last: false }), '1a 04 1a02 2800'],
    [Cancel.of({ queryId: '7' }), '1a 09 1202 1001 2203 0a0137'],
    [EmptyLastMessage.of({ queryId: '7' }), '12 07 1800 1203 0a0137'],
    [ErrorMessage.of({ queryId: '7', msg: 'm', error: '' }), '0a 0c 1a016d 2801 2200 1203 0a0137'],
  ])('%o', (message, text) => {
    expect(hex(converter.convertToApiMessage(message))).toBe(text.replaceAll(' ', ''));
    expect(converter.convertFromApiMessage(bytes(text))).toStrictEqual(message);
  });

  it.each([
    ['nothing at all', '', undefined],
    ['a query message of no kind', '1a 05 2203 0a0137', undefined],
    ['a query without its flags', '1a 04 1a02 1200', new Query()],
    ['an error after a query', '1a 04 1a02 1200 0a 00', new ErrorMessage()],
    ['an unknown status', '1a 06 1a04 1a02 1063', new Response()],
  ])('reads %s', (_name, text, expected) => {
    expect(converter.convertFromApiMessage(bytes(text))).toStrictEqual(expected);
  });

  it('leaves out a content that the binary form does not know', () => {
    const query = Query.of({ content: new UpdateErrors() });
    expect(hex(converter.convertToApiMessage(query))).toBe(hex(converter.convertToApiMessage(new Query())));
  });
});

it('the id of a row that is that of its user is written, and read from the user only', () => {
  const row = UserRow.of({ user: User.of({ id: 12 }) });
  expect(write(row)).toMatch(/4818$/);
  expect(read(UserRow, `${write(row)} 480e`)?.serializedId).toBe(12);
  expect(write(new UserRow())).toBe('');
});

describe('values', () => {
  it.each([
    ...[1, -1, 2 ** 31, -(2 ** 31), 2 ** 53 - 1, -(2 ** 53), 2 ** 62, -(2 ** 62)],
    ...[-(2 ** 53) - 2, 2 ** 53 + 2, -(2 ** 60) - 256],
  ])('%d', (id) => {
    expect(read(Device, write(Device.of({ id })))?.id).toBe(id);
  });

  it.each([
    ['largest', '48 feffffffffffffffff01'],
    ['smallest', '48 ffffffffffffffffff01'],
  ])('the %s one is written as it was read', (_name, text) => {
    expect(write(Device.of({ id: read(Device, text)!.id }))).toContain(text.replace(' ', ''));
  });

  it('of several classes in one message are those of the last', () => {
    const [first, fax, last] = [SipPhone.of({ account: 'first' }), new Fax(), SipPhone.of({ name: 'last' })];
    expect(read(Device, write(first) + write(fax) + write(last))).toStrictEqual(last);
  });

  it('take the nearest number', () => {
    expect(read(Device, '48 8280808080808020')?.id).toBe(2 ** 53);
    expect(() => write(Device.of({ id: 0.5 }))).toThrow('0.5 is not a whole number');
  });

  it('a time at the epoch is an empty record', () => {
    const sent = MfaAuthenticationSentCodeStateResponseContent.of({ requestDate: new Date(0) });
    expect(write(sent)).toBe('1a00');
    expect(read(MfaAuthenticationSentCodeStateResponseContent, '1a00')).toStrictEqual(sent);
  });

  it.each([5, 'x', true, [1, 2], [], 1.5])('a condition for %j', (value) => {
    const field = AdvancedQueryField.of({ value });
    expect(read(AdvancedQueryField, write(field))).toStrictEqual(field);
  });

  it('lists keep what is missing in its place', () => {
    const mixed = sampleOf(CustomFieldDefinitions);
    const [flag] = mixed.customBoolFields ?? [];
    mixed.customBoolFields = [flag!, mixed.customDateFields![0]!];
    mixed.customDateFields = [];
    const copy = read(CustomFieldDefinitions, write(mixed));
    expect(copy?.customBoolFields).toStrictEqual([flag, undefined]);
    expect(copy?.customDateFields).toEqual([]);
    expect(read(CustomFieldDefinitions, '')?.customDateFields).toBeUndefined();
  });

  it('maps take defaults for a missing key or value, and no other fields', () => {
    expect(read(FieldErrors, '12 04 0a02 1200')?.fieldErrors?.has('')).toBe(true);
    expect(read(DaoUpdateResponse, '22 04 0a02 0822')?.fieldErrors).toStrictEqual(
      new Map([['17', new FieldErrors()]]),
    );
    expect(() => read(FieldErrors, '12 04 0a02 1801')).toThrow('Unknown field in a map entry');
  });
});
