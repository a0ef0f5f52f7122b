/*
 * Gives tests two ways to talk to a practice server. The askers hand contents straight to handlers
 * through an Exchange, with no session or frames, while logIn opens a real client session and
 * exchanges numbered JSON frames with it.
 */
import { type Content, QueryContent } from '#api/messages/envelope';
import type { Server } from '../server';
import { jsonFormat } from '../session/formats';
import { Exchange } from './exchange';
import { createHandlers } from './handlers';

/** Lets people ask in messages, without any connection; each question returns what is heard on it from then on. */
export function createAskers(server: Server) {
  // These handlers are made apart from the server's own and are not wrapped for its faults, so
  // refusals switched on there don't apply here.
  const handlers = createHandlers(server);
  return (name: string) => {
    const asker = { uuid: name, login: server.logins.enter(server.logins.findAccount(name)!, {}) };
    return async <T = unknown>(path: string, content: Content, subscribe = false): Promise<T[]> => {
      // The same array goes on filling after it is returned, so later answers to a subscription
      // turn up in it.
      const heard: T[] = [];
      const exchange = new Exchange({
        id: 1,
        path,
        subscribe,
        asker,
        handler: handlers.get(path)!,
        send: (message) => heard.push((message instanceof QueryContent ? message.content : message) as T),
        onEnd: () => {},
      });
      await exchange.take(content, true);
      return heard;
    };
  };
}

/** A device on which somebody gave the password. */
export function logIn(server: Server, user: string, more = {}) {
  const login = server.logins.enter(server.logins.findAccount(user)!, more);
  const { session } = server.clients.open({ login });
  const contents: unknown[] = [];
  let received = 0;
  const link = session.attach(
    {
      send(frame) {
        // Frames without a leading number, such as pings and acknowledgements, are ignored.
        const [, number, json] = String(frame).match(/^(\d+):(.*)/) ?? [];
        if (!number || !json) return;
        received = Number(number);
        contents.push(JSON.parse(json).c ?? JSON.parse(json).error);
      },
      close: () => {},
    },
    jsonFormat,
  );
  let count = 0;
  const ask = async (p: string, c: object, sub = false) => {
    link.receive(`${++count}:${JSON.stringify({ id: count, p, c, sub, l: true })}`);
    // Lets one turn of the event loop pass, so answers sent within it are included.
    await new Promise(setImmediate);
    // Emptying the array means that each call returns what has arrived since the last one.
    return contents.splice(0);
  };
  return {
    login,
    session,
    ask,
    heard: () => contents.splice(0),
    acknowledge: () => link.receive(`ack:${received}`),
  };
}
