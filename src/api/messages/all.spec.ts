import { describe, expect, it } from 'vitest';
import { ApiConverterService } from '../codec/api-converter-service';
import { readJson, writeJson } from '../codec/json';
import { kindOf } from '../codec/kinds';
import { layoutOf, Message, type MessageClass } from '../codec/message';
import { sampleOf } from '../codec/testing';
import { Reader, Writer } from '../codec/wire';
import * as all from './all';

const classes = Object.entries<unknown>(all).filter(
  (entry): entry is [string, MessageClass] =>
    typeof entry[1] === 'function' && entry[1].prototype instanceof Message,
);

/** A base that never stands for itself travels as its members only. */
const concrete = classes.filter(([, type]) => layoutOf(type).standsAlone);

function throughBinary(message: Message): unknown {
  const kind = kindOf(message.constructor as MessageClass);
  const to = new Writer();
  kind.write(to, 10, message);
  const from = new Reader(to.finish());
  from.uint32();
  return kind.read(from);
}

describe('every message', () => {
  it.each(classes)('%s has a name and keys of its own', (name, type) => {
    const keys = layoutOf(type).fields.map(({ key }) => key);
    expect(Object.hasOwn(type, 'className') && type.className).toBe(name);
    expect(new Set([...keys, ...Object.keys(layoutOf(type).tag ?? {})]).size).toBe(
      keys.length + (layoutOf(type).tag ? 1 : 0),
    );
  });

  it.each(concrete)('%s survives both forms, a copy and a port', (_name, type) => {
    const sample = sampleOf(type);

    const json = JSON.stringify(writeJson(sample));
    expect(readJson(type, JSON.parse(json))).toEqual(sample);
    expect(throughBinary(sample)).toEqual(sample);
    expect(sample.deepCopy()).toEqual(sample);
    expect(sample.deepCopy().equals(sample)).toBe(true);
  });

  it.each(concrete.filter(([, type]) => layoutOf(type).tag))('%s is found by its tag', (_name, type) => {
    const converter = new ApiConverterService();
    const sample = sampleOf(type);
    expect(converter.fromJsonStr(converter.toJsonStr(sample))).toEqual(sample);
  });
});
