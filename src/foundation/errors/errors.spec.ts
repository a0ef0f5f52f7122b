import { describe, expect, it } from 'vitest';
import {
  addCustomIpcErrorFromJson,
  addCustomIpcErrorToJson,
  errorFromJson,
  errorToJson,
  RejectionReason,
} from '../contract/errors';

const cross = (error: unknown) => errorFromJson('here', structuredClone(errorToJson(error)));

describe('a reason', () => {
  it.each([
    [
      'an error',
      new TypeError('no line'),
      { titleKey: 'call.failed', titleArgs: ['x'] },
      {
        message: 'no line',
        name: 'TypeError',
        isError: true,
        hasTitle: true,
        reasonStr: 'TypeError: no line',
      },
    ],
    ['a text', 'busy', {}, { message: undefined, isError: false, hasTitle: false, reasonStr: 'busy' }],
    [
      'nothing',
      undefined,
      { hideReason: true, titleKey: 'none' },
      { error: undefined, reasonStr: undefined, hideReason: true, hasTitle: true },
    ],
  ])('made from %s', (_case, reason, shown, expected) => {
    expect(pick(RejectionReason.from(reason, shown), expected)).toEqual(expected);
  });

  it('keeps the reasons that it wraps, and what they hide', () => {
    const first = RejectionReason.from(new Error('no line'), { hideReason: true, titleKey: 'first' });
    const second = RejectionReason.from(first, { titleKey: 'second' });
    const third = RejectionReason.from(second, { hideReason: false, title: 'Third' });
    expect(third.innerRejectionReasons).toEqual([first, second]);
    expect([third.message, third.hideReason, String(third)]).toEqual([
      'no line',
      true,
      'Third: Error: no line',
    ]);
  });

  it('crosses to another window whole, with its error as text', () => {
    const inner = RejectionReason.from(new Error('no line'), { titleKey: 'first', titleArgs: [5] });
    const arrived = cross(RejectionReason.from(inner, { title: 'Second', silentError: true }));
    expect(arrived).toBeInstanceOf(RejectionReason);
    expect(arrived).toMatchObject({
      title: 'Second',
      silentError: true,
      isError: true,
      error: 'Error: no line',
      reasonStr: 'Error: no line',
    });
    const [first] = (arrived as RejectionReason).innerRejectionReasons!;
    expect([first!.titleKey, first!.titleArgs]).toEqual(['first', [5]]);
  });
});

function pick(source: object, like: object) {
  return Object.fromEntries(Object.keys(like).map((key) => [key, source[key as never]]));
}

class Found {
  constructor(readonly ids: number[]) {}
}

it('rebuilds the classes that other layers registered, and leaves the rest as it came', () => {
  addCustomIpcErrorToJson((error) =>
    error instanceof Found ? { type: 'Found', err: error.ids } : undefined,
  );
  addCustomIpcErrorFromJson((type, { err }) => (type === 'Found' ? new Found(err as number[]) : undefined));
  expect(cross(new Found([1]))).toEqual(new Found([1]));
  expect([cross('busy'), cross(''), cross(null)]).toEqual(['busy', 'here', 'here']);
  expect(errorFromJson('here', undefined)).toBe('here');
  const unknown = { type: 'Other', err: 1 };
  expect(errorFromJson('here', unknown)).toBe(unknown);
});
