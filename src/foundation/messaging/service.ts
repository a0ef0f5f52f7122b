import { distinctUntilChanged, map, Observable, share, shareReplay } from 'rxjs';
import { EqualityHelper } from '../contract/equality';
import {
  DataEventDispatcher,
  EventDispatcher,
  type EventDispatcherSettings,
  type IEvent,
  type ISettableDataEvent,
  instanceOfIDataEvent,
  type Remover,
  SettableDataEventDispatcher,
} from '../contract/events';
import type { IpcBase, Sender } from '../contract/ipc';
import type { Copy, IpcProperty, LocalMember, ServiceDescription } from '../contract/messaging';
import { PromiseHelper } from '../contract/promises';
import type { Target } from '../contract/windows';
import { mirrorEvent, type RemoteEventOptions } from './remote-events';

// The compiler has checked the description, so that here members are plain names, functions and events.

interface RemoteMember {
  readonly kind: IpcProperty;
  readonly options?: RemoteEventOptions & { readonly args?: readonly (Copy<unknown> | null)[] };
}
type Members = Readonly<Record<string, RemoteMember | LocalMember<object, unknown>>>;
type Service = Readonly<Record<string, unknown>>;
type Method = (...args: unknown[]) => unknown;

/** Publishes the implementation; `forCaller` gives the members whose effect depends on the calling window. */
export function createIpcServer<S extends object>(
  ipc: IpcBase,
  implementation: NoInfer<S>,
  description: ServiceDescription<S>,
  forCaller?: (caller: Target) => Partial<NoInfer<S>>,
): Remover {
  const removers = Object.entries(description.members as Members).flatMap(([name, member]) => {
    if (member.kind === 'Local') return [];
    const channel = memberChannel(description, name);
    if (!forCaller && !(implementation as Service)[name]) throw new Error(`${channel} is not implemented`);
    return serveMember(ipc, channel, member, name, ({ senderId }) => {
      const own = forCaller?.(senderId) as Service | undefined;
      return own?.[name] ? own : (implementation as Service);
    });
  });
  return () => {
    for (const remove of removers) remove();
  };
}

function serveMember(
  ipc: IpcBase,
  channel: string,
  { kind, options = {} }: RemoteMember,
  name: string,
  serviceFor: (sender: Sender) => Service,
): Remover[] {
  const run = (sender: Sender, ...args: unknown[]) => {
    const service = serviceFor(sender);
    return (service[name] as Method)(...args.map((arg, index) => copied(arg, options.args?.[index])));
  };
  if (kind === 'Method') return [ipc.on(channel, run)];
  if (kind === 'Function' || kind === 'Observable') return [ipc.handle(channel, run)];

  const views = new WeakMap<object, Observable<unknown>>();
  const removers = [
    ipc.handle(channel, (sender) => {
      const event = serviceFor(sender)[name] as IEvent<unknown>;
      const view = views.get(event) ?? viewOf(event, options.ipc?.rateLimitMsecs);
      views.set(event, view);
      return view;
    }),
  ];
  if (kind === 'SettableDataEvent') {
    const set = (sender: Sender, value: unknown) =>
      (serviceFor(sender)[name] as ISettableDataEvent<unknown>).set(copied(value, options.result));
    removers.push(ipc.handle(setChannel(channel), set));
  }
  return removers;
}

/** All windows share one view, which listens to the event only as long as one of them does. */
function viewOf(event: IEvent<unknown>, rateLimitMsecs = 0): Observable<unknown> {
  const values = new Observable<unknown>((subscriber) =>
    event.rateLimited(rateLimitMsecs, (value) => subscriber.next(value)),
  );
  if (!instanceOfIDataEvent(event)) return values.pipe(share());
  return values.pipe(
    distinctUntilChanged(EqualityHelper.equals),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
}

/** An object whose members reach the service in the target's window. */
export function createIpcClient<S extends object>(
  target: Target,
  ipc: IpcBase,
  description: ServiceDescription<S>,
): S {
  const client = Object.create(description.key.prototype) as S;
  for (const [name, member] of Object.entries(description.members as Members)) {
    const value =
      member.kind === 'Local'
        ? member.make(client, ipc)
        : reachMember(target, ipc, memberChannel(description, name), member);
    Object.defineProperty(client, name, { value, enumerable: true });
  }
  return client;
}

function reachMember(
  target: Target,
  ipc: IpcBase,
  channel: string,
  { kind, options = {} }: RemoteMember,
): unknown {
  const copy = (value: unknown) => copied(value, options.result);
  switch (kind) {
    case 'Method':
      return (...args: unknown[]) => ipc.send(target, channel, ...args);
    case 'Function':
      return (...args: unknown[]) => ipc.invoke(target, channel, ...args).then(copy);
    case 'Observable':
      return (...args: unknown[]) => ipc.follow(target, channel, ...args).pipe(map(copy));
    case 'Event': {
      const onDemand = { ...options, ipc: { subscribeOnDemand: true, ...options.ipc } };
      return mirrorEvent(ipc.follow(target, channel), onDemand, (settings) => new EventDispatcher(settings));
    }
    case 'DataEvent':
      return mirrorEvent(
        ipc.follow(target, channel),
        options,
        (settings) => new DataEventDispatcher<unknown>(undefined, settings),
      );
    case 'SettableDataEvent': {
      const ask = (value: unknown) => ipc.invoke(target, setChannel(channel), value).then(copy);
      const { subscribeOnDemand, setterRateLimitMsecs } = options.ipc ?? {};
      const set = subscribeOnDemand ? ask : PromiseHelper.serializedSetter(ask, setterRateLimitMsecs);
      const create = (settings?: EventDispatcherSettings) =>
        new SettableDataEventDispatcher(set, false, undefined, settings);
      return mirrorEvent(ipc.follow(target, channel), options, create);
    }
  }
}

const memberChannel = (description: { channel: string }, name: string) => `${description.channel}.${name}`;
const setChannel = (channel: string) => `${channel}.set`;
const copied = (value: unknown, copy?: Copy<unknown> | null) => (copy ? copy(value) : value);
