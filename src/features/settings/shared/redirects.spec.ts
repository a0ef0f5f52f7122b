// @vitest-environment node
import { expect, it } from 'vitest';
import type { UserRight } from '#api/messages/roles';
import { Route } from '#api/messages/routes';
import {
  determineRedirectTypeByTarget,
  isSameRedirection,
  lastNumber,
  mayReadRedirects,
  type RedirectTarget,
  type RedirectType,
  redirectChanges,
  redirectOf,
  redirectTypes,
} from './redirects';

const number = (text: string): RedirectTarget => ({ to: 'Number', number: text });
const machine: RedirectTarget = { to: 'AnsweringMachine' };
const nobody: RedirectTarget = { to: 'Nobody' };

const withRedirect = (route: Route, type: RedirectType, wanted: RedirectTarget): Route =>
  Object.assign(route.deepCopy(), redirectChanges(route, type, wanted));

const show = (route: Route) =>
  redirectTypes.flatMap((type) => {
    const { to, number: text, afterMsecs } = redirectOf(route, type);
    return to === 'Nobody'
      ? []
      : [[type, text ?? to, afterMsecs && `${afterMsecs / 1000} s`].filter(Boolean).join(' ')];
  });

it('forgets a redirection to a voice mail that is gone', () => {
  const busy = withRedirect(Route.of({ answeringMachineId: 7, busyDestination: '9' }), 'Busy', machine);
  const line = withRedirect(busy, 'Immediate', machine);
  const without = Object.assign(line.deepCopy(), { answeringMachineId: 0 });
  expect([show(line), show(without)]).toEqual([['Immediate AnsweringMachine', 'Busy AnsweringMachine'], []]);
  expect(show(withRedirect(without, 'Busy', number('5')))).toEqual(['Busy 5']);
  // The server asks this field first.
  expect(withRedirect(without, 'Busy', number('5')).nextRouteMsecs).toBe(-1);
});

it('leaves each line its number while the voice mail answers, also when several are changed at once', () => {
  const common = Route.of({ answeringMachineId: 7 });
  for (const type of redirectTypes) {
    const changes = redirectChanges(common, type, machine);
    const lines = ['5', '7'].map((text) => Object.assign(withRedirect(common, type, number(text)), changes));
    expect(lines.map((line) => [redirectOf(line, type).to, lastNumber(line, type)])).toEqual([
      ['AnsweringMachine', '5'],
      ['AnsweringMachine', '7'],
    ]);
  }
});

it.each(redirectTypes)('forgets a number that is deleted letter by letter: %s', (type) => {
  const line = ['14', '1'].reduce((route, text) => withRedirect(route, type, number(text)), new Route());
  const emptied = withRedirect(line, type, { to: 'Nobody', number: '' });
  expect([show(emptied), lastNumber(emptied, type)]).toEqual([[], '']);
  const other = withRedirect(line, type, nobody);
  expect(isSameRedirection(other, new Route())).toBe(true);
  expect(isSameRedirection(line, new Route())).toBe(false);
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
    'after the same time again',
    [
      ['AfterTime', { ...number('5'), afterMsecs: 15_000 }],
      ['AfterTime', nobody],
      ['AfterTime', number('5')],
    ],
    ['AfterTime 5 15 s'],
  ],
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
  const route = Route.of({ answeringMachineId: 7 });
  const changed = changes.reduce((line, [type, wanted]) => withRedirect(line, type, wanted), route);
  expect(show(changed)).toEqual(expected);
  expect(show(route)).toEqual([]);
});

it('tells for each target when calls go there', () => {
  const changes = [
    ['AfterTime', number('5')],
    ['Busy', machine],
    ['Dnd', number('5')],
    ['Unavailable', machine],
  ] as const;
  const line = changes.reduce(
    (route, [type, wanted]) => withRedirect(route, type, wanted),
    Route.of({ answeringMachineId: 7 }),
  );
  expect([...determineRedirectTypeByTarget(line)]).toEqual([
    ['5', ['AfterTime', 'Dnd']],
    ['am', ['Busy', 'Unavailable']],
  ]);
  const atOnce = withRedirect(line, 'Immediate', number('7'));
  expect([...determineRedirectTypeByTarget(atOnce)]).toEqual([['7', ['Immediate']]]);
});

it.each<[string, Partial<Route>, UserRight, boolean]>([
  ['an own line', { id: 1, companyId: 31 }, 'ReadRedirectsOfOwnVoipRoutes', true],
  [
    'an own line with the right for others',
    { id: 1, companyId: 31 },
    'ReadRedirectsOfCompanyVoipRoutes',
    false,
  ],
  ['a line of a visible group', { id: 2, groupId: 12 }, 'ReadRedirectsOfGroupVoipRoutes', true],
  ['a line of the company', { id: 2, groupId: 13, companyId: 31 }, 'ReadRedirectsOfCompanyVoipRoutes', true],
  ['a line of another company', { id: 2, companyId: 32 }, 'ReadRedirectsOfCompanyVoipRoutes', false],
])('tells the numbers of %s', (_, line, right, expected) => {
  const hasRight = (asked: UserRight) => asked === right;
  const reader = { hasRight, ownRouteIds: [1], groupIds: [12], companyId: 31 };
  expect(mayReadRedirects(Object.assign(new Route(), line), reader)).toBe(expected);
});
