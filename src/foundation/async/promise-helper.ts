import type { Logger } from '../contract/logging';
import { getLogger } from '../log/log-factory';

const log = getLogger('PromiseHelper');

export interface TaskQueue {
  invoke<T>(task: () => Promise<T>): Promise<T>;
}

/** Holds everything back until one first task has ended. */
export interface FirstTaskGate extends TaskQueue {
  invokeFirst<T>(task: () => Promise<T>): Promise<T>;
}

export function isPromiseLike(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as PromiseLike<unknown> | null | undefined)?.then === 'function';
}

/** For outcomes that nobody waits for; a failure is then no unhandled one. */
export function fireAndForget(promise: Promise<unknown> | undefined): void {
  promise?.catch(() => {});
}

export function delay(msecs: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, msecs));
}

/** Waiting never ends by itself, so whoever cannot wait for ever sets the limit here. */
export function timeoutPromise<T>(
  promise: Promise<T>,
  timeoutMsecs = 2000,
  message = 'Timeout',
  logger?: Logger,
): Promise<T> {
  if (!promise) return Promise.reject('No promise to race against');
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      logger?.w(message)();
      reject(new Error(message));
    }, timeoutMsecs);
    promise.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/** Asks again and again until the answer is true; no answer at all is a failure at once. */
export async function cyclicBoolCheck(
  check: () => boolean | null | undefined,
  tries = 10,
  intervalMsecs = 100,
): Promise<void> {
  if (!check) throw new Error('No cyclic bool checkCb');
  // Made here, so that its trace leads to the caller.
  const failure = new Error('Cyclic bool check');
  for (let attempt = 0; ; attempt++) {
    const answer = ask(check);
    if (answer) return;
    if (answer === undefined || attempt >= tries) throw failure;
    await delay(intervalMsecs);
  }
}

function ask(check: () => boolean | null | undefined): boolean | null | undefined {
  try {
    return check();
  } catch (error) {
    log.e('Check cb failed with exception', error)();
    return undefined;
  }
}

export function afterFirstPromise(): FirstTaskGate {
  const { promise: opened, resolve: open } = Promise.withResolvers<void>();
  let begun = false;
  const invoke = <T>(task: () => Promise<T>) => opened.then(task);
  return {
    invoke,
    invokeFirst(task) {
      if (begun) return invoke(task);
      begun = true;
      const first = Promise.resolve().then(task);
      fireAndForget(first.finally(open));
      return first;
    },
  };
}

/** Runs one task after the other; a failing task does not stop the queue. */
export function serialize(previous?: TaskQueue): TaskQueue {
  let last: Promise<unknown> = previous ? previous.invoke(async () => {}) : Promise.resolve();
  return {
    invoke(task) {
      const run = last.then(task);
      last = run.catch(() => {});
      return run;
    },
  };
}

/** One call at a time; requests made meanwhile share one further call with the latest value. */
export function serializedSetter<T, R>(
  setter: (value: T) => Promise<R>,
  rateLimitMsecs = 0,
): (value: T) => Promise<R> {
  let running: Promise<R> | undefined;
  let followUp: Promise<R> | undefined;
  let latest: T;

  const start = (value: T) => {
    const call = (async () => setter(value))();
    running = call;
    fireAndForget(
      call.finally(() => {
        running = undefined;
      }),
    );
    return call;
  };
  const startLater = async () => {
    await running?.catch(() => {});
    if (rateLimitMsecs > 0) await delay(rateLimitMsecs);
    followUp = undefined;
    return start(latest);
  };
  return (value) => {
    if (!running && !followUp) return start(value);
    latest = value;
    followUp ??= startLater();
    return followUp;
  };
}
