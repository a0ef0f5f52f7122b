import { expect, it } from 'vitest';
import { TickStatsRing } from '#foundation/contract/formats';
import { LogForwarder, logLimits } from './log-forwarding';
import { Responsiveness } from './responsiveness';
import { WindowLog } from './window-log';

function setUp() {
  let time = 0;
  const sent: string[] = [];
  const forwarder = new LogForwarder(
    (level, line) => sent.push(`${level} ${line}`),
    () => time,
  );
  return { forwarder, sent, pass: (msecs: number) => (time += msecs) };
}

it('a flood of lines ends with one warning, until the next interval', () => {
  const { forwarder, sent, pass } = setUp();
  for (let i = 0; i < logLimits.MaxLogsWithoutStackTrace + 500; i++) forwarder.forwardToHost('Info', [i]);
  expect(sent).toHaveLength(logLimits.MaxLogsWithoutStackTrace + 1);
  expect(sent.at(-1)).toBe('Warn Loglimit reached');
  pass(logLimits.LogLimitIntervalMsecs + 1);
  forwarder.forwardToHost('Assert', []);
  expect(sent.at(-1)).toBe('Error No log message');
});

it('many errors lose their stack traces, not their messages', () => {
  const { forwarder, sent } = setUp();
  const error = new Error('broken');
  for (let i = 0; i <= logLimits.MaxLogsWithStackTrace; i++)
    forwarder.forwardToHost('Error', ['It is', error]);
  expect(sent[0]).toContain('log.spec');
  expect(sent.at(-1)).toBe('Error It is\n  Error: broken');
});

it('an error that cannot be shown does not break the caller', () => {
  const { forwarder, sent } = setUp();
  const error = new Error('x');
  error.toString = () => {
    throw new TypeError('no text');
  };
  forwarder.forwardToHost('Error', ['It is', error]);
  expect(sent).toEqual(['Error Failure to resolve log entry - TypeError: no text']);
});

it('tells how long a window kept its user waiting', () => {
  const responsiveness = new Responsiveness(new TickStatsRing(() => 61_000));
  expect(String(responsiveness)).toBe('Never busy for long');
  responsiveness.add([60, 100]);
  responsiveness.add([400]);
  expect(String(responsiveness)).toBe('Busy for long 3 times, lately 240 ms, at worst 400 ms after 61 s');
});

it('a log that grows for days keeps its latest lines, without secrets', () => {
  const log = new WindowLog(1000, 5000);
  for (let i = 0; i < 5000; i++) log.add('Info', [`09:05:00.123 line ${i} token=abc`]);
  const lines = log.getLines();
  expect(lines.join('').length).toBeLessThanOrEqual(5000);
  expect(lines.at(-1)).toMatch(/ Info line 4999 token=…$/);
});
