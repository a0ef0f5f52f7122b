import { compareSpeed } from '../compare-speed';
import { TestHost } from './testing';

/** Roughly what one window tells another about a call; always a new one, as ports copy the same object only once. */
const record = () => ({
  id: 'a1b2c3d4',
  direction: 'Incoming',
  status: 'Open',
  startedAt: 1_790_000_000_000,
  party: {
    name: 'Anna Berg',
    number: '+49 30 1234567',
    company: 'Berg & Co.',
    personId: 4711,
    internal: false,
  },
  participants: [
    { name: 'Jonas Keller', number: '12', muted: false, video: true },
    { name: 'Lena Hartmann', number: '14', muted: true, video: false },
  ],
});

export async function bench() {
  const host = new TestHost();
  host.open('Call').ipc.handle('echo', (_sender, value: unknown) => value);
  const { ipc } = host.open('Tq');
  const throughRouter = () => ipc.invoke('Call', 'echo', record());
  const { ask: bare, close } = barePort();

  const figures = [];
  for (const [name, parallel] of [
    ['call to another window', 1],
    ['call to another window, 50 at a time', 50],
  ] as const) {
    const [value, yardstickValue] = await compareSpeed(throughRouter, bare, parallel);
    figures.push({ name, value, unit: 'µs', yardstick: 'bare message port', yardstickValue });
  }
  host.close();
  close();
  return figures;
}

function barePort() {
  const { port1, port2 } = new MessageChannel();
  const waiting: ((data: unknown) => void)[] = [];
  port1.onmessage = ({ data }) => waiting.shift()?.(data);
  port2.onmessage = ({ data }) => port2.postMessage(data);
  const ask = () =>
    new Promise((resolve) => {
      waiting.push(resolve);
      port1.postMessage(record());
    });
  return { ask, close: () => port1.close() };
}
