import { describe, expect, it } from 'vitest';
import { ApiConverterService } from '../codec/api-converter-service';
import { numberOf } from '../codec/dispatch';
import type { Enumeration } from '../codec/enumeration';
import { readJson, writeJson } from '../codec/json';
import { kindOf } from '../codec/kinds';
import { layoutOf, Message, type MessageClass } from '../codec/message';
import { ProtobufApiMessageConverter } from '../codec/protobuf-api-message-converter';
import { sampleOf } from '../codec/testing';
import { Reader, Writer } from '../codec/wire';
import * as all from './all';
import { Query } from './envelope';

const classes = Object.entries<unknown>(all).filter(
  (entry): entry is [string, MessageClass] =>
    typeof entry[1] === 'function' && entry[1].prototype instanceof Message,
);

/** A base that never stands for itself travels as its members only. */
const concrete = classes.filter(([, type]) => layoutOf(type).standsAlone);

/** Their contents can be of any class, which plain data does not tell: they cross ports in JSON or binary form. */
const holdsAnything = new Set([
  'DaoFetchResponse',
  'DaoQueryRequest',
  'DaoQueryResponse',
  'DaoUpdateRequest',
  'Query',
  'QueryContent',
  'Response',
  'ResponseListUpdate',
]);

/** Fields declare these classes themselves, or the envelope tells them apart. */
const neverMistaken =
  /^(Cancel|Query|QueryContent|Response|StringContent|NumberContent|(Device|Person|Route)PhoneStatusUpdate)$/;

const members = concrete.filter(([name, type]) => layoutOf(type).base && !neverMistaken.test(name));

function throughBinary(message: Message): unknown {
  const kind = kindOf(message.constructor as MessageClass);
  const to = new Writer();
  kind.write(to, 10, message);
  const from = new Reader(to.finish());
  from.uint32();
  return kind.read(from);
}

const enumerations = Object.entries<unknown>(all)
  .filter((entry): entry is [string, Enumeration<string>] => !!entry[1] && Object.hasOwn(entry[1], 'kind'))
  .map(([, type]) => type);

function describeMessage(type: MessageClass): string {
  const { base, memberNumber, members, own, standsAlone, tag, type: travelsAs } = layoutOf(type);
  if (travelsAs !== type) return `${type.className}, travels as ${travelsAs.className}`;
  const head = [
    type.className,
    base && `member ${memberNumber} of ${base.type.className}`,
    members.length > 0 && !standsAlone && 'never by itself',
    numberOf(layoutOf(type)) && `content ${numberOf(layoutOf(type))}`,
    tag && JSON.stringify(tag),
  ];
  const fields = own.map(({ name, key, number, kind, initialJson }) => {
    const initial = initialJson ? ` = ${JSON.stringify(initialJson)}` : '';
    return `  ${number} ${name} "${key}": ${kind.name}${initial}`;
  });
  return [head.filter(Boolean).join(', '), ...fields].join('\n');
}

function describeEnumeration({ kind, ...members }: Enumeration<string>): string {
  const described = Object.values(members).map((member) => {
    const to = new Writer();
    kind.write(to, 8, member);
    const from = new Reader(to.finish());
    from.uint32();
    const code = JSON.parse(kind.toJson(member)!);
    return `${from.uint32()} ${member}${code === member ? '' : ` "${code}"`}`;
  });
  return `${kind.name}: ${described.join(', ')}`;
}

describe('every message', () => {
  it('travels as it always did; whoever changes that on purpose renews the list with "npm run unit -- messages/all -u"', async () => {
    const declarations = [
      ...classes.map(([, type]) => describeMessage(type)).sort(),
      ...enumerations.map(describeEnumeration).sort(),
    ];
    await expect(`${declarations.join('\n')}\n`).toMatchFileSnapshot('declarations.txt');
  });

  it.each(classes)('%s has a name and keys of its own', (name, type) => {
    const keys = layoutOf(type).fields.map(({ key }) => key);
    expect(Object.hasOwn(type, 'className') && type.className).toBe(name);
    expect(new Set([...keys, ...Object.keys(layoutOf(type).tag ?? {})]).size).toBe(
      keys.length + (layoutOf(type).tag ? 1 : 0),
    );
  });

  it.each(concrete)('%s survives both forms and a copy', (_name, type) => {
    const sample = sampleOf(type);

    expect(readJson(type, JSON.parse(writeJson(sample)))).toStrictEqual(sample);
    expect(throughBinary(sample)).toStrictEqual(sample);
    expect(sample.deepCopy()).toStrictEqual(sample);
    expect(sample.deepCopy().equals(sample)).toBe(true);
  });

  it.each(concrete.filter(([name]) => !holdsAnything.has(name)))('%s survives a port', (_name, type) => {
    const sample = sampleOf(type);
    expect(Message.deepCopy.call(type as never, structuredClone(sample) as never)).toStrictEqual(sample);
  });

  it.each(concrete.filter(([, type]) => layoutOf(type).tag))('%s is found by its tag', (_name, type) => {
    const converter = new ApiConverterService();
    const sample = sampleOf(type);
    expect(converter.fromJsonStr(converter.toJsonStr(sample))).toStrictEqual(sample);
  });

  it.each(members)('%s keeps its class where any of its family can stand', (_name, type) => {
    const sample = sampleOf(type);
    const base = layoutOf(type).base!.type;
    expect(readJson(base, JSON.parse(writeJson(sample)))).toStrictEqual(sample);
  });

  it('keeps the kinds of custom fields through a port, although most look the same', () => {
    const kinds = layoutOf(all.CustomFieldDefinition).members.map(({ type }) => sampleOf(type));
    const definitions = all.CustomFieldDefinitions.of({ customFields: new Map([['all', kinds as never]]) });
    expect(all.CustomFieldDefinitions.deepCopy(structuredClone(definitions))).toStrictEqual(definitions);
  });
});

describe('damaged input', () => {
  /** The same numbers in every run. */
  let seed = 1;
  const random = (below: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % below;
  };

  it('in binary gives a message or a clear error', () => {
    const converter = new ProtobufApiMessageConverter();
    for (const [, type] of concrete) {
      const bytes = converter.convertToApiMessage(Query.of({ content: sampleOf(type) }));
      expect(() => converter.convertFromApiMessage(bytes.subarray(0, 1 + random(bytes.length - 1)))).toThrow(
        RangeError,
      );
      for (let i = 0; i < 10; i++) {
        const damaged = bytes.slice();
        damaged[random(damaged.length)] = random(256);
        try {
          converter.convertFromApiMessage(damaged);
        } catch (error) {
          expect(error).toBeInstanceOf(RangeError);
        }
      }
    }
  });

  it('in JSON gives a message whatever the values are', () => {
    const strange = [null, 'x', -1, true, [], [null], {}, { t: 'Query' }, { x: { e: 'Device' } }];
    for (const [, type] of concrete) {
      for (let i = 0; i < 10; i++) {
        const json = JSON.parse(writeJson(sampleOf(type)));
        for (const key in json) if (!layoutOf(type).tag?.[key]) json[key] = strange[random(strange.length)];
        const read = readJson(type, json);
        expect(read).toBeInstanceOf(type);
        expect(JSON.parse(writeJson(read!))).toBeTypeOf('object');
      }
    }
  });
});
