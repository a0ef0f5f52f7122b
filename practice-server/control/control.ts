import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json, text } from '../http/answers';
import { read, write } from '../http/http';
import type { Server } from '../server';
import { createCommands } from './commands';

/**
 * The door for tests, open only when asked for: `POST /NAME` with the command's options as JSON. Returns its address.
 */
export async function startControl(server: Server, port: number): Promise<string> {
  const commands = createCommands(server);
  const http = createServer(async (incoming, outgoing) => {
    const command = commands[incoming.url?.slice(1) as keyof typeof commands] as
      | ((options: unknown) => unknown)
      | undefined;
    // Pages can't send this type without asking first, so no website can reach in.
    const fromTest = incoming.headers['content-type'] === 'application/json';
    if (!command || !fromTest) return write(text('There is no such command.', 404), outgoing);
    try {
      const options = await (await read(incoming)).json();
      await write(json((await command(options)) ?? {}), outgoing);
    } catch (error) {
      await write(text(String(error), 400), outgoing);
    }
  });
  http.listen(port, '127.0.0.1');
  await once(http, 'listening');
  return `http://localhost:${(http.address() as AddressInfo).port}/`;
}
