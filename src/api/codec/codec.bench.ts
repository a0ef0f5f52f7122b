import { loadSync } from 'protobufjs';
import { ActiveCall, CallParticipant } from '../messages/active-calls';
import { readMessage, writeMessage } from './binary';
import { readJson, writeJson } from './json';
import { sampleOf } from './testing';
import { Reader, Writer } from './wire';

/** What the server sends most: a call with its 55 fields, and three parties with 34 each. */
function typicalCall(): ActiveCall {
  const call = sampleOf(ActiveCall);
  const time = 1_790_000_000_000;
  for (const name of ['startTime', 'openTime', 'internalTalkingDurationSince'] as const) call[name] = time;
  call.participants = [1, 2, 3].map(() => {
    const party = sampleOf(CallParticipant);
    party.initialCallee = undefined;
    return party;
  });
  return call;
}

export async function bench() {
  const call = typicalCall();
  const plain = writeJson(call);
  const text = JSON.stringify(plain);

  const others = loadSync('src/api/codec/representative.proto').lookupType('ActiveCall');
  const to = new Writer();
  writeMessage(to, call);
  const bytes = to.finish();
  const decoded = others.decode(bytes);

  const contests: [name: string, yardstick: string, ours: () => unknown, theirs: () => unknown][] = [
    [
      'reading a call in JSON',
      'JSON.parse',
      () => readJson(ActiveCall, JSON.parse(text)),
      () => JSON.parse(text),
    ],
    [
      'writing a call in JSON',
      'JSON.stringify',
      () => JSON.stringify(writeJson(call)),
      () => JSON.stringify(plain),
    ],
    [
      'reading a call in binary',
      'protobufjs',
      () => readMessage(ActiveCall, new Reader(bytes), bytes.length),
      () => others.decode(bytes),
    ],
    [
      'writing a call in binary',
      'protobufjs',
      () => {
        const writer = new Writer();
        writeMessage(writer, call);
        return writer.finish();
      },
      () => others.encode(decoded).finish(),
    ],
  ];
  return contests.map(([name, yardstick, ours, theirs]) => {
    const [value, yardstickValue] = compare(ours, theirs);
    return { name, value, unit: 'µs', yardstick, yardstickValue };
  });
}

/** The middle of several runs that take turns, so that both meet the same conditions. */
function compare(ours: () => unknown, theirs: () => unknown): [number, number] {
  const times = Array.from({ length: 15 }, () => [time(ours), time(theirs)] as const);
  const middle = (index: 0 | 1) => times.map((pair) => pair[index]).sort((a, b) => a - b)[7]!;
  return [middle(0), middle(1)];
}

/** Microseconds for each of many rounds. */
function time(round: () => unknown): number {
  const rounds = 3000;
  const start = performance.now();
  for (let i = 0; i < rounds; i++) round();
  return ((performance.now() - start) / rounds) * 1000;
}
