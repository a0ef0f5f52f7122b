import { afterEach, describe, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { systemClock } from '#foundation/clock';
import { Server } from '#practice-server/server';
import { decode, encode } from '../client/wire-codec';
import type { ConnectionStatusReport, ReceivedMessage, TransportMethod } from '../contract/connection';
import { type ErrorMessage, QueryBuilder } from '../contract/envelope';
import { ServerConnection } from './connection';
import { systemPlatform, type TransportPlatform } from './platform';
import { defaultConnectionSettings } from './settings';

let server: Server;
let connection: ServerConnection;
afterEach(async () => {
  await connection.close();
  await server.stop();
});

/** Keeps cookies as a browser does, for requests and sockets. */
function browserLike(): TransportPlatform {
  const jar = new Map<string, string>();
  const cookie = () => [...jar].map((pair) => pair.join('=')).join('; ');
  return {
    ...systemPlatform,
    // Pauses are a tenth as long, so that nobody waits for them.
    clock: { ...systemClock, after: (msecs, run) => systemClock.after(msecs / 10, run) },
    async fetch(url, options) {
      const answer = await fetch(url, { ...options, headers: { cookie: cookie() } });
      for (const text of answer.headers.getSetCookie()) {
        const [name = '', value = ''] = text.split(';')[0]!.split('=');
        jar.set(name, value);
      }
      return answer;
    },
    openSocket(url, protocol, handlers) {
      const socket = new WebSocket(url, protocol, { headers: { cookie: cookie() } });
      socket.on('open', () => handlers.opened());
      socket.on('message', (data, binary) =>
        handlers.received(binary ? new Uint8Array(data as Buffer) : `${data}`),
      );
      socket.on('close', (code, reason) => handlers.closed(code, `${reason}`));
      socket.on('error', () => {});
      return socket;
    },
  };
}

async function setUp(transport: TransportMethod) {
  server = await new Server({ port: 0 }).start();
  server.faults.transports = [transport];
  const received: ReceivedMessage[] = [];
  let status: ConnectionStatusReport | undefined;
  const asksForLogin = Promise.withResolvers<void>();
  connection = new ServerConnection(
    {
      ...defaultConnectionSettings,
      allowAnonymous: false,
      baseUrl: server.url,
      protobufMinimumServerVersion: '1.0.0',
    },
    {
      onmessage: (message) => received.push(message),
      onstatus: (report) => (status = report),
      onloginrequired: () => asksForLogin.resolve(),
      onlogoutdone() {},
    },
    {},
    browserLike(),
  );
  await asksForLogin.promise;
  const online = (uuid?: string) =>
    vi.waitFor(() => {
      expect(status).toMatchObject({ online: true });
      expect(status?.uuid).not.toBe(uuid);
      return status!;
    });
  const ask = async (id: string) => {
    const query = QueryBuilder.query('/access/contact/query');
    query.queryId = id;
    await connection.send(encode(query, status?.serializationScheme), 1000);
    return vi.waitFor(() => {
      const answer = received.map(decode).find((message) => (message as ErrorMessage).queryId === id);
      expect(answer).toBeDefined();
      return answer;
    });
  };
  return { online, ask };
}

describe.each<TransportMethod>(['websocket', 'websocketprotobuf'])('a real server over %s', (transport) => {
  it('logs in, answers, and goes on after a cut and after a new session', async () => {
    const { online, ask } = await setUp(transport);
    expect(await connection.login({ username: 'anna', password: 'wrong' })).toMatchObject({
      error: 'INVALID_LOGIN',
    });
    expect(await connection.login({ username: 'anna', password: 'secret' })).toMatchObject({ success: true });
    const { uuid, currentTransportName, userName } = await online();
    expect([currentTransportName, userName]).toEqual([transport, 'anna']);
    await ask('1');

    const [client] = server.clients.all();
    client!.session.cut();
    await ask('2');
    expect((await online()).uuid).toBe(uuid);

    client!.session.end();
    await online(uuid);
    await ask('3');
  });
});
