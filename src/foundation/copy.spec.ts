import { expect, it } from 'vitest';
import { CopyHelper } from './copy';

class Person {
  constructor(public names: string[]) {}
  get first() {
    return this.names[0];
  }
}

class Message {
  constructor(readonly text: string) {}
  deepCopy = () => new Message(`${this.text}, copied`);
}

it('copies everything down to the leaves', () => {
  const value = {
    person: new Person(['Anna']),
    message: new Message('hello'),
    list: [{ id: 1 }, null],
    dates: new Set([new Date(5)]),
    byId: new Map([[1, { bytes: new Uint8Array([1]) }]]),
    file: new Blob(['x']),
  };
  const copy = CopyHelper.deepCopy(value);
  expect(copy.message.text).toBe('hello, copied');
  expect({ ...copy, message: value.message }).toEqual(value);
  expect(copy.file).toBe(value.file);

  copy.person.names[0] = 'Bert';
  copy.list[0]!.id = 2;
  copy.byId.get(1)!.bytes[0] = 2;
  expect([value.person.first, copy.person.first]).toEqual(['Anna', 'Bert']);
  expect([value.list[0]!.id, value.byId.get(1)!.bytes[0]]).toEqual([1, 1]);
});

it('uses a given copier for what is there', () => {
  const copyText = (text: string) => `${text}!`;
  expect(CopyHelper.arrayCopier<string | null>(copyText)(['a', null])).toEqual(['a!', null]);
  expect(CopyHelper.deepCopyMap(new Map([[1, 'a']]), copyText)).toEqual(new Map([[1, 'a!']]));
  expect(CopyHelper.deepCopyArray(undefined, copyText)).toBeUndefined();
});
