/*
 * Measures how many phone status queries per second the API client gets answered, one at a time
 * and fifty at once, beside a bare WebSocket that echoes text. The practice server and the echo
 * run in the same process as their clients. `bench` connects first, because the answer to one real
 * query is also the text the echo sends.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import { ApiClientServiceImpl } from '#api/client/api-client-service';
import { isA } from '#api/contract/api-client';
import { QueryBuilder } from '#api/messages/envelope';
import { PersonPhoneStatusList, PhoneStatusSubscribeQueryContent } from '#api/messages/phone-status';
import { ApiConnectionFactoryImpl } from '#api/transport/connection-factory';
import { systemPlatform } from '#api/transport/platform';
import { defaultConnectionSettings } from '#api/transport/settings';
import { compareSpeed } from '#foundation/compare-speed';
import { Server } from '#practice-server/server';

/** A colleague's phone status, asked for and answered; the yardstick sends texts of about the same lengths. */
export async function bench() {
  const server = await new Server({ port: 0 }).start();
  const api = await connect(server);
  const content = PhoneStatusSubscribeQueryContent.of({ subscribeIds: new Map([[101, 0]]) });
  const query = () =>
    api.simplePromiseSingleResponse(
      isA(PersonPhoneStatusList),
      QueryBuilder.query('/chat/phonestatus', content),
    );
  const echo = await openEcho(JSON.stringify(await query()));

  const figures = [];
  for (const parallel of [1, 50]) {
    // Both values are taken as microseconds per call, so 1e6 divided by them gives calls per
    // second: 20 becomes 50,000.
    const [value, yardstickValue] = await compareSpeed(query, echo, parallel);
    figures.push({
      name: parallel === 1 ? 'queries over the connection' : `queries, ${parallel} at a time`,
      value: 1e6 / value,
      unit: 'per second',
      yardstick: 'echoes of a bare WebSocket',
      yardstickValue: 1e6 / yardstickValue,
    });
  }
  return figures;
}

async function connect(server: Server) {
  const { key } = server.logins.enter(server.logins.accounts[0]!, {});
  const headers = { cookie: `login-${server.port}=${key}` };
  const platform = {
    ...systemPlatform,
    // The login cookie is set after `init`, so its headers take the place of any given there.
    fetch: (url: Parameters<typeof fetch>[0], init?: RequestInit) => fetch(url, { ...init, headers }),
  };
  const settings = {
    ...defaultConnectionSettings,
    baseUrl: server.url,
    fetchSessionId: async () => key, // sockets carry no cookies here
  };
  const api = new ApiClientServiceImpl(new ApiConnectionFactoryImpl(undefined, false, platform), settings);
  api.connect();
  // connect does not wait for the connection, so without this the first query could come too
  // early.
  await api.onConnectionReady.awaitValue(true);
  return api;
}

async function openEcho(text: string): Promise<() => Promise<unknown>> {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  server.on('connection', (socket) => socket.on('message', (data) => socket.send(String(data))));
  await once(server, 'listening');
  // Port 0 lets the system choose, so the address can be read only after the server listens.
  const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}`);
  await once(socket, 'open');
  // One socket keeps the order of its messages, so the oldest waiting promise belongs to the next
  // echo, even with fifty under way.
  const waiting: ((data: unknown) => void)[] = [];
  socket.onmessage = ({ data }) => waiting.shift()?.(data);
  return () =>
    new Promise((resolve) => {
      waiting.push(resolve);
      socket.send(text);
    });
}
