// @vitest-environment node
import { expect, it } from 'vitest';
import { Route } from '../../../api/messages/routes';
import {
  lastNumber,
  type RedirectTarget,
  type RedirectType,
  redirectOf,
  redirectTypes,
  withRedirect,
} from './redirects';

const number = (text: string): RedirectTarget => ({ to: 'Number', number: text });
const machine: RedirectTarget = { to: 'AnsweringMachine' };
const nobody: RedirectTarget = { to: 'Nobody' };

const show = (route: Route) =>
  redirectTypes.flatMap((type) => {
    const { to, number: text, afterMsecs } = redirectOf(route, type);
    return to === 'Nobody'
      ? []
      : [[type, text ?? to, afterMsecs && `${afterMsecs / 1000} s`].filter(Boolean).join(' ')];
  });

it('remembers a number while the voice mail answers', () => {
  for (const type of redirectTypes) {
    const changes = [number('5'), machine];
    const line = changes.reduce((route, wanted) => withRedirect(route, type, wanted), new Route());
    expect([redirectOf(line, type).to, lastNumber(line, type)]).toEqual(['AnsweringMachine', '5']);
  }
});

it.each<[string, readonly (readonly [RedirectType, RedirectTarget])[], readonly string[]]>([
  ['nothing at first', [], []],
  ['all calls at once', [['Immediate', number(' 0221 33 ')]], ['Immediate 0221 33']],
  [
    'calls that nobody answers',
    [['AfterTime', { ...machine, afterMsecs: 15_000 }]],
    ['AfterTime AnsweringMachine 15 s'],
  ],
  ['the usual time', [['AfterTime', number('5')]], ['AfterTime 5 20 s']],
  [
    'each case by itself',
    [
      ['Busy', number('5')],
      ['Dnd', machine],
      ['Unavailable', number('7')],
    ],
    ['Busy 5', 'Dnd AnsweringMachine', 'Unavailable 7'],
  ],
  [
    'a number in place of the voice mail',
    [
      ['Busy', machine],
      ['Busy', number('5')],
    ],
    ['Busy 5'],
  ],
  [
    'what there was before all went at once',
    [
      ['AfterTime', number('5')],
      ['Immediate', machine],
      ['Immediate', nobody],
    ],
    ['AfterTime 5 20 s'],
  ],
  [
    'nothing after the end',
    [
      ['AfterTime', number('5')],
      ['AfterTime', nobody],
      ['Immediate', machine],
      ['Immediate', nobody],
    ],
    [],
  ],
])('redirects %s', (_, changes, expected) => {
  const route = new Route();
  const changed = changes.reduce((line, [type, wanted]) => withRedirect(line, type, wanted), route);
  expect(show(changed)).toEqual(expected);
  expect(show(route)).toEqual([]);
});
