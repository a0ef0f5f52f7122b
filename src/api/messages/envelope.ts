/**
 * Every exchange is a stream of messages under one query id: a `Query` opens it, a `Response` or an `ErrorMessage`
 * answers, and either side can add further `QueryContent`.
 */
import { AnyContent, type Content } from '../codec/dispatch';
import {
  Bool,
  bool,
  contents,
  enumeration,
  family,
  field,
  type Kind,
  type MemberOf,
  Message,
  one,
  Scalar,
  Text,
  text,
} from '../codec/fields';

export type { Content } from '../codec/dispatch';

/** The server's ids; those of queries and devices may also be texts. */
export type EntityId = number | string;

/** A text and a number are told apart by the field that holds them. */
const QueryId: Kind<EntityId> = {
  ...(Scalar as Kind<EntityId>),
  name: 'query id',
  read(from, present) {
    let value = present;
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      if (tag === 10) value = from.string();
      else if (tag === 16) value = from.sint();
      else from.skip(tag);
    }
    from.leave(end);
    return value;
  },
  write(to, tag, value) {
    to.uint32(tag);
    const start = to.begin();
    to.uint32(typeof value === 'string' ? 10 : 16);
    if (typeof value === 'string') to.string(value);
    else to.sint(value);
    to.end(start);
  },
};

/** A copy of an envelope refers to the same content. */
const SharedContent: Kind<Content> = { ...AnyContent, name: 'shared content', copy: (value) => value };

export class QueryMessage extends Message {
  static override className = 'QueryMessage';

  /** Filled in by the client when the message enters its stream. */
  queryId = field(QueryId, 'id', 4);
}

export class QueryContent extends QueryMessage {
  static override className = 'QueryContent';
  static override wireOrder = [5, 4];

  content = field(SharedContent, 'c', 4);
  /** Ends one batch; a subscription goes on after it. */
  last = bool('l', 5, true);
}

export class Query extends QueryContent {
  static override className = 'Query';

  path = text('p', 2);
  /** Keeps the query open for what the server pushes. */
  subscribe = bool('sub', 3);
}

export type Status = MemberOf<typeof Status>;
export const Status = enumeration('Status', ['Success', 'Cancelled', 'Error'], {
  Success: 'S',
  Cancelled: 'C',
  Error: 'E',
});

export class Response extends QueryContent {
  static override className = 'Response';
  static override wireOrder = [3, 2];

  status = one(Status, 'st', 2);
  subscribed = bool('sub', 3);
}

const CancelMark: Kind<boolean> = { ...Bool, name: '1 or 0', toJson: (value) => (value ? '1' : '0') };

/** Ends a query. */
export class Cancel extends QueryMessage {
  static override className = 'Cancel';

  last = field(CancelMark, 'cancel', 2, true);
}

family(QueryMessage, { 2: Cancel, 3: QueryContent }, { standsAlone: false });
family(QueryContent, { 2: Query, 3: Response });

export class EmptyLastMessage extends Message {
  static override className = 'EmptyLastMessage';
  static override wireOrder = [3, 2];

  queryId = field(QueryId, 'id', 2);
  last = bool('l', 3);
}

/** In the binary form the text of an error stands in a record of its own. */
const ErrorText: Kind<string> = {
  ...Text,
  name: 'error text',
  read(from, present = '') {
    let value = present;
    const end = from.enter();
    while (from.pos < end) {
      const tag = from.uint32();
      if (tag === 10) value = from.string();
      else from.skip(tag);
    }
    from.leave(end);
    return value;
  },
  write(to, tag, value) {
    to.uint32(tag);
    const start = to.begin();
    if (value) Text.write(to, 10, value);
    to.end(start);
  },
};

export class ErrorMessage extends Message {
  static override className = 'ErrorMessage';
  static override wireOrder = [3, 5, 4, 2];

  queryId = field(QueryId, 'id', 2);
  msg = text('msg', 3);
  /** A code; `Disconnect`, `Timeout` and `ConnectionError` are the connection's own. */
  error = field(ErrorText, 'error', 4);
  last = bool('l', 5, true);
}

contents({ 2: ErrorMessage, 3: EmptyLastMessage });

export const QueryBuilder = {
  query: (path: string, content?: Content): Query => Query.of({ path, content }),
  subscribe: (path: string, content?: Content): Query => Query.of({ path, content, subscribe: true }),
  /** Leaves the request open for contents that follow later. */
  subscribeStart: (path: string, content?: Content): Query =>
    Query.of({ path, content, subscribe: true, last: false }),
};

export const QueryContentBuilder = {
  contentChunk: (content: Content): QueryContent => QueryContent.of({ content, last: false }),
  contentLast: (content: Content): QueryContent => QueryContent.of({ content }),
};
