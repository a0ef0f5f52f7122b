import { parentPort, Worker, workerData } from 'node:worker_threads';
import { configureLogging, LogHelper, type LogLevel } from '#foundation/contract/logging';
import { createIpcClient, createIpcServer, type ServiceDescription } from '#foundation/contract/messaging';
import { createWorkerLink } from '#foundation/messaging/port-messenger';
import { logStore } from './log-store';

const logChannel = 'log';

export interface WorkerStart {
  /** Its program, beside the host's own. */
  readonly file: string;
  readonly name: string;
  /** Under this its lines stand in our log. */
  readonly logOrigin: string;
  readonly data: unknown;
}

export interface WorkerService<S> {
  readonly service: S;
  /** Whether we have ended it or it has crashed. */
  readonly ended: Promise<void>;
  end(): Promise<void>;
}

/** Runs a service in a thread of its own, where a library that blocks keeps nobody else waiting. */
export function startWorkerService<S extends object>(
  description: ServiceDescription<S>,
  { file, name, logOrigin, data }: WorkerStart,
): WorkerService<S> {
  const worker = new Worker(new URL(file, import.meta.url), { name, workerData: data });
  worker.on('error', (error) => logStore.log('Error', logOrigin, `${name} has crashed`, error));
  const link = createWorkerLink({
    onmessage: (callback) => void worker.on('message', callback),
    postMessage: (messages) => worker.postMessage(messages),
  });
  link.on(logChannel, (_worker, level: LogLevel, text: string) => logStore.log(level, logOrigin, text));
  const ended = new Promise<void>((resolve) => {
    worker.once('exit', () => {
      link.partnerLost();
      resolve();
    });
  });
  const service = createIpcClient('Host', link, description);
  return { service, ended, end: async () => void (await worker.terminate()) };
}

/** The worker's side: gets what it was started with, and offers the service that it makes of it. */
export async function serveFromWorker<S extends object, Data>(
  description: ServiceDescription<S>,
  create: (data: Data) => Promise<NoInfer<S>>,
): Promise<void> {
  const port = parentPort;
  if (!port) throw new Error('This program runs as a worker only');
  const link = createWorkerLink({
    onmessage: (callback) => void port.on('message', callback),
    postMessage: (messages) => port.postMessage(messages),
  });
  configureLogging({
    level: 'Info',
    appender: {
      factory:
        (level, category) =>
        (...values) =>
        () => {
          const text = LogHelper.logParamsToString({ stack: true }, ...values)?.message ?? '';
          link.send('Host', logChannel, level, `${category} ${text}`);
        },
    },
  });
  createIpcServer(link, await create(workerData), description);
}
