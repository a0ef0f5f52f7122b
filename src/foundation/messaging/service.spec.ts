import { firstValueFrom, Observable, toArray } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import {
  DataEventDispatcher,
  EventDispatcher,
  type IDataEvent,
  type IEvent,
  type ISettableDataEvent,
  SettableDataEventDispatcher,
} from '../contract/events';
import {
  call,
  createIpcClient,
  createIpcServer,
  dataEvent,
  describeService,
  event,
  local,
  observable,
  oneWay,
  settableDataEvent,
} from '../contract/messaging';
import { createWorkerLink } from './port-messenger';
import { TestHost } from './testing';

class Person {
  constructor(readonly name: string) {}
  greet() {
    return `Hello ${this.name}`;
  }
}
const person = (value: Person) => new Person(value.name);

abstract class Phone {
  abstract readonly onRing: IEvent<Person>;
  abstract readonly line: IDataEvent<{ readonly busy: boolean }>;
  abstract readonly watched: IDataEvent<number>;
  abstract readonly volume: ISettableDataEvent<number>;

  abstract dial(who: Person, video: boolean): Promise<string>;
  abstract hangUp(): void;
  abstract countdown(from: number): Observable<number>;
  abstract dialTwice(who: Person): Promise<string[]>;
}

const phoneDescription = describeService(Phone, 'phone', {
  onRing: event({ result: person, ipc: { unsubscribeDelayMsecs: 50 } }),
  line: dataEvent(),
  watched: dataEvent({ ipc: { subscribeOnDemand: true, unsubscribeDelayMsecs: 50 } }),
  volume: settableDataEvent(),
  dial: call({ args: [person, null] }),
  hangUp: oneWay(),
  countdown: observable(),
  dialTwice: local((phone) => async (who) => [await phone.dial(who, false), await phone.dial(who, true)]),
});

class RealPhone extends Phone {
  readonly onRing = new EventDispatcher<Person>();
  readonly line = new DataEventDispatcher<{ readonly busy: boolean }>();
  readonly watched = new DataEventDispatcher<number>();
  readonly volume = new SettableDataEventDispatcher<number>(async (value) => {
    if (value < 0) throw new RangeError('Too quiet');
    return Math.min(value, 10);
  });

  dial = async (who: Person, video: boolean) => `${who.greet()}${video ? ' and smile' : ''}`;
  hangUp = vi.fn();
  countdown = (from: number) =>
    new Observable<number>((subscriber) => {
      for (let left = from; left; left--) subscriber.next(left);
      subscriber.complete();
    });
  dialTwice = () => Promise.reject('Made in the client');
}

let host: TestHost;
afterEach(() => host.close());

function setUp() {
  host = new TestHost();
  const callWindow = host.open('Call');
  const phone = new RealPhone();
  createIpcServer(callWindow.ipc, phone, phoneDescription);
  const client = (type: 'Tq' | 'Presence' = 'Tq') =>
    createIpcClient('Call', host.open(type).ipc, phoneDescription);
  return { phone, callWindow, client };
}

test('methods reach the service, with arguments that are objects again', async () => {
  const { phone, client } = setUp();
  const remote = client();
  expect(await remote.dial(new Person('Anna'), true)).toBe('Hello Anna and smile');
  expect(await remote.dialTwice(new Person('Bert'))).toEqual(['Hello Bert', 'Hello Bert and smile']);
  expect(remote.hangUp()).toBeUndefined();
  await vi.waitFor(() => expect(phone.hangUp).toHaveBeenCalledOnce());
  expect(await firstValueFrom(remote.countdown(3).pipe(toArray()))).toEqual([3, 2, 1]);
});

test('an event reaches every window that listens, and the service knows when nobody does', async () => {
  const { phone, client } = setUp();
  const heard: string[] = [];
  const removers = [client(), client()].map((remote, index) =>
    remote.onRing.on((who) => heard.push(`${index}: ${who.greet()}`)),
  );
  await vi.waitFor(() => expect(phone.onRing.handlerCount()).toBe(1));
  phone.onRing.trigger(new Person('Anna'));
  await vi.waitFor(() => expect(heard.sort()).toEqual(['0: Hello Anna', '1: Hello Anna']));
  for (const remove of removers) remove();
  await vi.waitFor(() => expect(phone.onRing.handlerCount()).toBe(0));
});

test('a data event has no value before its original has one, then the current one, each only once', async () => {
  const { phone, client } = setUp();
  const early = client();
  const heard: unknown[] = [];
  early.line.on((line) => heard.push(line));
  await early.dial(new Person('Anna'), false);
  expect(early.line.triggered).toBe(false);

  for (const busy of [true, true, false]) phone.line.trigger({ busy });
  const late = client();
  expect(await late.line.awaitTriggered()).toEqual({ busy: false });
  await early.dial(new Person('Anna'), false);
  expect(heard).toEqual([{ busy: true }, { busy: false }]);
});

test('a data event on demand is current again for whoever comes back', async () => {
  const { phone, client } = setUp();
  const remote = client();
  phone.watched.trigger(1);
  await remote.dial(new Person('Anna'), false);
  expect(remote.watched.triggered).toBe(false);
  for (const value of [1, 2]) {
    const heard = vi.fn();
    const remove = remote.watched.on(heard);
    await vi.waitFor(() => expect(heard).toHaveBeenLastCalledWith(value));
    remove();
    await vi.waitFor(() => expect(phone.watched.handlerCount()).toBe(0));
    phone.watched.trigger(value + 1);
  }
});

test('setting a remote value answers what was stored, and changes it by the original alone', async () => {
  const { phone, client } = setUp();
  const remote = client();
  expect(await remote.volume.set(12)).toBe(10);
  await remote.volume.awaitValue(10);
  await expect(remote.volume.set(-1)).rejects.toThrow('Too quiet');
  expect([remote.volume.value, phone.volume.value]).toEqual([10, 10]);
});

test('clients go on when the serving window comes back with another state', async () => {
  const { phone, callWindow, client } = setUp();
  const remote = client();
  remote.onRing.on(() => {});
  phone.line.trigger({ busy: true });
  await remote.line.awaitChecked(({ busy }) => busy);
  callWindow.close();

  const reopened = new RealPhone();
  reopened.line.trigger({ busy: false });
  createIpcServer(host.open('Call').ipc, reopened, phoneDescription);
  await remote.line.awaitChecked(({ busy }) => !busy);
  await vi.waitFor(() => expect(reopened.onRing.handlerCount()).toBe(1));
});

test('a member can depend on the window that calls', async () => {
  host = new TestHost();
  const phone = new RealPhone();
  createIpcServer(host.router.host, phone, phoneDescription, (caller) => ({
    dial: async () => `Window ${caller}`,
    watched: new DataEventDispatcher(Number(caller)),
  }));
  const windows = [host.open('Tq'), host.open('Tq')];
  const clients = windows.map(({ ipc }) => createIpcClient('Host', ipc, phoneDescription));
  const answers = await Promise.all(clients.map((remote) => remote.dial(new Person('Anna'), false)));
  expect(answers).toEqual(windows.map(({ id }) => `Window ${id}`));
  const values = await Promise.all(clients.map((remote) => remote.watched.awaitTriggered()));
  expect(values).toEqual(windows.map(({ id }) => id));
});

test('a worker serves whoever started it, without a host between them', async () => {
  const { port1, port2 } = new MessageChannel();
  const link = (port: MessagePort) =>
    createWorkerLink({
      onmessage: (callback) => {
        port.onmessage = ({ data }) => callback(data);
      },
      postMessage: (messages) => port.postMessage(messages),
    });
  const phone = new RealPhone();
  createIpcServer(link(port2), phone, phoneDescription);
  const starter = link(port1);
  const remote = createIpcClient('Host', starter, phoneDescription);
  expect(await remote.dial(new Person('Anna'), false)).toBe('Hello Anna');
  phone.line.trigger({ busy: true });
  expect(await remote.line.awaitTriggered()).toEqual({ busy: true });

  phone.dial = () => new Promise(() => {});
  const open = remote.dial(new Person('Bert'), false);
  port1.close();
  starter.partnerLost();
  await expect(open).rejects.toThrow('has closed');
});

test('a service that lacks a described member is refused at the start', () => {
  host = new TestHost();
  const incomplete = Object.assign(new RealPhone(), { line: undefined }) as unknown as Phone;
  expect(() => createIpcServer(host.router.host, incomplete, phoneDescription)).toThrow('phone.line');
});
