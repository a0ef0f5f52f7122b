import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { isMainThread, parentPort, Worker } from 'node:worker_threads';
import { WebSocketServer } from 'ws';
import { systemClock } from '#foundation/clock';
import { compareSpeed } from '#foundation/compare-speed';
import { Session } from '#practice-server/session/session';
import { ServerConnection } from './connection';
import { systemPlatform } from './platform';
import { defaultConnectionSettings } from './settings';

const query = JSON.stringify({
  p: '/voip/device/query',
  l: true,
  sub: false,
  c: { t: 'DaoQueryRequest', offset: 0, limit: 100, ids: [11, 12, 13] },
  id: '7_12',
});

// The other side has a thread of its own, as it would have a machine of its own.
if (!isMainThread) serveEchoes();

/** Returns each message: bare at `/echo`, through a session everywhere else. */
function serveEchoes(): void {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket, request) => {
    if (request.url === '/echo') {
      socket.on('message', (data) => socket.send(String(data)));
      return;
    }
    const session = new Session<string>({
      clock: systemClock,
      onMessage: (message) => session.send(message),
    });
    const link = session.attach(
      { send: (frame) => socket.send(frame), close: () => socket.terminate() },
      { read: String, write: (message) => message },
    );
    socket.on('message', (data) => link.receive(String(data)));
    socket.on('close', () => session.end());
  });
  server.on('listening', () => parentPort?.postMessage((server.address() as AddressInfo).port));
}

/** A question whose answers come in the order of asking. */
function questions(send: () => void) {
  const waiting: (() => void)[] = [];
  return {
    answered: () => waiting.shift()?.(),
    ask: () =>
      new Promise<void>((resolve) => {
        waiting.push(resolve);
        send();
      }),
  };
}

async function openEcho(port: number) {
  const socket = new WebSocket(`ws://127.0.0.1:${port}/echo`);
  await once(socket, 'open');
  const { ask, answered } = questions(() => socket.send(query));
  socket.onmessage = ({ data }) => JSON.parse(data) && answered();
  return ask;
}

async function openConnection(port: number) {
  const online = Promise.withResolvers<void>();
  const { ask, answered } = questions(() => void connection.send({ json: query }, 30_000));
  const connection = new ServerConnection(
    { ...defaultConnectionSettings, baseUrl: `http://127.0.0.1:${port}/` },
    {
      onmessage: answered,
      onstatus: (status) => status.online && online.resolve(),
      onloginrequired() {},
      onlogoutdone() {},
    },
    {},
    { ...systemPlatform, fetch: async () => Response.json({ uuid: 'bench', transports: ['websocket'] }) },
  );
  await online.promise;
  return ask;
}

export async function bench() {
  const worker = new Worker(new URL(import.meta.url));
  const [port] = (await once(worker, 'message')) as [number];
  const [value, yardstickValue] = await compareSpeed(await openConnection(port), await openEcho(port), 25);
  await worker.terminate();
  return [
    {
      name: 'queries over the connection, already encoded',
      value: 1e6 / value,
      unit: 'per second',
      yardstick: 'echoes of a bare WebSocket',
      yardstickValue: 1e6 / yardstickValue,
    },
  ];
}
