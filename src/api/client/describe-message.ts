import type { Logger } from '#foundation/contract/logging';
import { Message } from '../codec/message';
import { Cancel, Query, QueryContent, QueryMessage, Response } from '../contract/envelope';

/** What logs may hold of a message: its envelope and the class of its content, never the content. */
export function describeApiMessage(message: unknown): object {
  const { queryId, last, content, path, subscribe, status, subscribed } = message as Partial<
    Query & Response
  >;
  const common = { queryId, last, content: classOf(content) };
  if (message instanceof Query) return { type: 'Query', path, subscribe, ...common };
  if (message instanceof Response) return { type: 'Response', status, subscribed, ...common };
  if (message instanceof Cancel) return { type: 'Cancel', queryId };
  if (message instanceof QueryContent) return { type: 'QueryContent', ...common };
  return { type: message instanceof QueryMessage ? 'QueryMessage' : 'unknown', queryId, last };
}

export function classOf(content: unknown): string | undefined {
  if (content === undefined) return undefined;
  return content instanceof Message ? content.getClassName() : 'unknown';
}

/** A received message before it is decoded. */
interface RawMessage {
  readonly id?: unknown;
  readonly p?: unknown;
  readonly t?: unknown;
  readonly c?: { readonly t?: unknown };
  readonly sub?: unknown;
}

export const ApiLogHelper = {
  /** Writes one debug line about a received message without its content; only errors are written whole. */
  logConfidential(log: Logger, prefix: string, message: unknown): void {
    log.d(`${prefix}${describeRaw(message)}`)();
  },
};

function describeRaw(message: unknown): string {
  if (message === null || typeof message !== 'object') return ` ${message}`;
  if ('error' in message) return JSON.stringify(message);
  const { id = '-', p, t, c, sub } = message as RawMessage;
  const parts: [string, unknown][] = [
    ['id', id],
    ['p', p],
    ['t', t],
    ['c.t', c?.t],
    ['sub', sub === true || sub === 'true' ? true : undefined],
  ];
  return parts.map(([name, value]) => (value === undefined ? '' : ` ${name}:${value}`)).join('');
}
