import { expect, test } from 'vitest';
import { QueryBuilder, Response } from '../contract/envelope';
import { ApiMetrics } from './metrics';

test('tells how often and how fast the server answered, and what is still open', () => {
  let now = new Date(2030, 0, 1, 12).getTime();
  const metrics = new ApiMetrics({ now: () => now, after: () => () => {} });
  const first = metrics.watch(QueryBuilder.subscribe('/a'));
  const second = metrics.watch(QueryBuilder.subscribe('/a'));
  now += 100;
  first.received(Response.of({ subscribed: true }));
  now += 30_000;
  first.received(Response.of({ subscribed: true }));
  second.received(Response.of({ subscribed: true }));
  second.ended();
  metrics.watch(QueryBuilder.query('/b'));

  const text = metrics.toString().replace(/ +/g, ' ');
  expect(text).toContain('\n/a 1.5 3 15100 30100 12:00:30 1\n');
  expect(text).toContain('\n/b 0.0 0 0 0 0\n');
  expect(text).toContain('\n 12:00:30, 12:00:00\nCount 2, 1\nMs till first response 30100, 100\n');
});
