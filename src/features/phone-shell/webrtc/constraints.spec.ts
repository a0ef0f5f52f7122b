/*
 * Checks how wishes for media become the shell's constraints, and which wishes are refused with
 * what message. Both tables of cases run through one small table of known constraints and the
 * fixed path "path", which is why the expected messages begin with it.
 */
import { expect, test } from 'vitest';
import { toNativeConstraints } from './constraints';

/**
 * The type of "odd" is one that the conversion does not know, and "cursor", used below, is missing
 * here, so both kinds of failure can be reached.
 */
const known = {
  width: 'integer',
  frameRate: 'double',
  deviceId: 'string',
  echoCancellation: 'boolean',
  odd: 'date',
};
const convert = (wanted: unknown) => toNativeConstraints(wanted, 'path', known);

// toEqual overlooks properties that are undefined, so limits which were not given need not be
// listed.
test.each([
  [undefined, undefined],
  [false, undefined],
  [true, []],
  [{ width: 1279.6 }, [{ name: 'width', integer: { ideal: 1280 } }]],
  [{ frameRate: { min: 12.5, max: 30 } }, [{ name: 'frameRate', dbl: { min: 12.5, max: 30 } }]],
  [{ deviceId: { exact: 'front' } }, [{ name: 'deviceId', str: { exact: ['front'] } }]],
  [{ deviceId: ['a', 'b'] }, [{ name: 'deviceId', str: { ideal: ['a', 'b'] } }]],
  [
    { echoCancellation: false, width: { exact: 0 } },
    [
      { name: 'echoCancellation', bool: { ideal: false } },
      { name: 'width', integer: { exact: 0 } },
    ],
  ],
  [{ cursor: { ideal: 'always' } }, []],
])('of %j the phone gets %j', (wanted, expected) => {
  expect(convert(wanted)).toEqual(expected);
});

test.each([
  ['front', 'illegal constraints'],
  [
    { width: { exact: 1, ideal: 2 } },
    'path.width: you cannot specify this combination {"exact":1,"ideal":2}',
  ],
  [
    { cursor: { exact: 'never' } },
    'path.cursor: Mandatory value for unsupported constraint {"exact":"never"}',
  ],
  [{ deviceId: ['a', 1] }, 'path.deviceId[1]: Only string values or arrays allowed in constraint array'],
  [{ odd: 1 }, 'path.odd: unknown constraint type date'],
])('%j is refused', (wanted, message) => {
  expect(() => convert(wanted)).toThrow(message);
});
