import { expect, it } from 'vitest';
import { connectTo, seededRandom, TestServer } from './testing';

const count = 10_000;
const seed = Number(process.env.SEED) || Date.now() % 1_000_000;

it(`delivers ${count} messages each way once and in order over a bad network (SEED=${seed})`, async () => {
  const random = seededRandom(seed);
  const between = (least: number, most: number) => least + random() * (most - least);
  const server = new TestServer();
  const { clock } = server;
  server.random = random;
  server.latency = () => between(1, 40);
  server.loses = (frame) => String(frame).startsWith('ack') && random() < 0.3;

  const { connection, received, statuses } = connectTo(server, { dev: true, sendTimeoutMsecs: 30_000 });
  await clock.pass(1000);

  const results: string[] = [];
  const sendAll = (send: (i: number) => void) => {
    let sent = 0;
    const sendSome = () => {
      for (let burst = between(1, 100); burst > 0 && sent < count; burst--) send(sent++);
      if (sent < count) clock.after(between(0, 300), sendSome);
    };
    sendSome();
  };
  sendAll((i) => void connection.send({ json: `"c${i}"` }, 0).then((result) => results.push(result)));
  sendAll((i) => server.session.send(`"s${i}"`));

  let cuts = 0;
  const disturb = () => {
    cuts++;
    server.cut(() => between(0, 3000));
    clock.after(between(0, 2000), disturb);
  };
  disturb();
  for (let i = 0; i < 10_000 && (results.length < count || received.length < count); i++)
    await clock.pass(1000);

  console.log(`seed ${seed}: ${cuts} cuts in ${Math.round(clock.now() / 1000)} s`);
  expect(new Set(statuses.map(({ uuid }) => uuid))).toEqual(new Set(['session-1']));
  expect(server.taken).toEqual(Array.from({ length: count }, (_, i) => `"c${i}"`));
  expect(received).toEqual(Array.from({ length: count }, (_, i) => ({ json: `s${i}` })));
  expect(results).toEqual(Array(count).fill('Acknowledged'));
}, 30_000);
