import { loadSync } from 'protobufjs';
import { ActiveCall, CallParticipant } from '../messages/active-calls';
import { readMessage, writeMessage } from './binary';
import { readJson, writeJson } from './json';
import { Reader, Writer } from './wire';

const callId = 'b7d0c3f2-4f0e-4f35-9a52-6a1c1f6f0c11';
const startTime = 1_790_000_000_000;

/** What the server sends most: a call with its 55 fields, and three parties with 34 each. */
const call = ActiveCall.of({
  callId,
  otherCallids: ['b7d0c3f2-4f0e-4f35-9a52-6a1c1f6f0c12'],
  domain: 'example.com',
  startTime,
  openTime: startTime + 7000,
  internalTalkingDurationSince: startTime + 7000,
  status: 'Open',
  personalCallDirection: 'Target',
  callerOpen: true,
  mine: true,
  mineActiveDevice: true,
  canSendAudio: true,
  allowDisableSendAudio: true,
  canReceiveAudio: true,
  redirectAllowed: true,
  allowHold: true,
  allowHangup: true,
  callRecordingAllowed: true,
  otherEndpointId: '81',
  myEndpointId: '82',
  myEndpointDeviceId: 4711,
  myEndpointOpen: true,
  participants: [
    ['Anna Berg', '12', '+49 30 5550112'],
    ['Jonas Keller', '14', '+49 30 5550114'],
    ['Lena Hartmann', '', '+49 171 5550199'],
  ].map(([displayName, internalNumber, externalNumber], i) =>
    CallParticipant.of({
      callId,
      openEndPointIds: [`8${i}`],
      displayName,
      internalNumber,
      externalNumber,
      routeId: 300 + i,
      caller: i === 0,
      external: i === 2,
      status: 'Open',
      companyIds: [1],
      personIds: [100 + i],
      activePersonIds: [100 + i],
      displayPersonId: 100 + i,
      deviceIds: [4711 + i, 4811 + i],
      activeDeviceIds: [4711 + i],
      deviceGroupIds: [],
      activeDeviceGroupIds: [],
      routeVisible: true,
      showPerson: true,
      displayCompanyId: 1,
    }),
  ),
});

const text = writeJson(call);
const plain = JSON.parse(text);

function toBytes(): Uint8Array {
  const to = new Writer();
  writeMessage(to, call);
  return to.finish();
}
const bytes = toBytes();
const others = loadSync('src/api/codec/representative.proto').lookupType('ActiveCall');
const decoded = others.decode(bytes);

interface Contest {
  readonly name: string;
  readonly ours: () => unknown;
  readonly yardstick: string;
  readonly theirs: () => unknown;
  readonly goal?: number;
}

const contests: readonly Contest[] = [
  {
    name: 'reading a call in JSON',
    ours: () => readJson(ActiveCall, JSON.parse(text)),
    yardstick: 'JSON.parse',
    theirs: () => JSON.parse(text),
    // It makes the messages on top of that.
    goal: 1.6,
  },
  {
    name: 'writing a call in JSON',
    // Looking at a character makes the engine put the text together.
    ours: () => writeJson(call).charCodeAt(0),
    yardstick: 'JSON.stringify',
    theirs: () => JSON.stringify(plain).charCodeAt(0),
  },
  {
    name: 'reading a call in binary',
    ours: () => readMessage(ActiveCall, new Reader(bytes), bytes.length),
    yardstick: 'protobufjs, with plain numbers',
    theirs: () => others.toObject(others.decode(bytes), { longs: Number }),
  },
  {
    name: 'writing a call in binary',
    ours: toBytes,
    yardstick: 'protobufjs',
    theirs: () => others.encode(decoded).finish(),
  },
];

export async function bench() {
  return contests.map(({ name, ours, yardstick, theirs, goal }) => {
    const [value, yardstickValue] = compare(ours, theirs);
    return { name, value, unit: 'µs', yardstick, yardstickValue, goal };
  });
}

/** The best of many short runs that take turns, since whatever else the machine does only ever adds to a time. */
function compare(ours: () => unknown, theirs: () => unknown): [number, number] {
  const times = Array.from({ length: 200 }, () => [time(ours), time(theirs)] as const);
  return [Math.min(...times.map(([first]) => first)), Math.min(...times.map(([, second]) => second))];
}

/** Microseconds for each of many rounds. */
function time(round: () => unknown): number {
  const rounds = 300;
  const start = performance.now();
  for (let i = 0; i < rounds; i++) round();
  return ((performance.now() - start) / rounds) * 1000;
}
