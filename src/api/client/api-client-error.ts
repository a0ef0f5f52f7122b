import { addCustomIpcErrorFromJson, addCustomIpcErrorToJson } from '#foundation/contract/errors';
import type { ApiClientErrorType, ConnectionErrorReason } from '../contract/api-client-error';
import { ErrorMessage, Query, QueryContent, type QueryMessage, Response } from '../contract/envelope';

/** Everything that can come back for a request. */
export type Answer = QueryMessage | ErrorMessage;

/** Tells which request failed. */
export interface RequestInfo {
  /** The path that was asked. */
  readonly requestInfo?: string;
  readonly requestInfoStack?: string;
}

interface ErrorDetails extends RequestInfo {
  readonly errorMessage?: ErrorMessage;
  readonly messages?: readonly Answer[];
}

const connectionFailures: ReadonlySet<unknown> = new Set<ConnectionErrorReason>([
  'Disconnect',
  'Timeout',
  'ConnectionError',
]);

/** The failure of one request; rebuilt as this class behind every port. */
export class ApiClientError {
  readonly requestInfo?: string;
  readonly requestInfoStack?: string;
  readonly errorMessage?: ErrorMessage;
  /** Stays in the window that asked. */
  readonly messages?: readonly Answer[];

  constructor(
    readonly type: ApiClientErrorType,
    { requestInfo, requestInfoStack, errorMessage, messages }: ErrorDetails = {},
  ) {
    this.requestInfo = requestInfo;
    this.requestInfoStack = requestInfoStack;
    this.errorMessage = errorMessage ?? extractErrorMessage(messages);
    this.messages = messages;
  }

  static deepCopy(source: ApiClientError | undefined): ApiClientError | undefined {
    if (!source) return undefined;
    return new ApiClientError(source.type, {
      ...source,
      errorMessage: ErrorMessage.deepCopy(source.errorMessage),
      messages: undefined,
    });
  }

  get firstResponse(): Response | undefined {
    const first = this.messages?.[0];
    return first instanceof Response ? first : undefined;
  }

  /** A connection that failed is worth another attempt. */
  get isConnectionFailure(): boolean {
    return connectionFailures.has(this.type);
  }

  toString(): string {
    const request = this.requestInfo ? `${this.type} - ${this.requestInfo}` : this.type;
    if (this.errorMessage) {
      const { error, msg } = this.errorMessage;
      return `${request} ErrorMessage${error ? ` - ${error}` : ''}${msg ? `: ${msg}` : ''}`;
    }
    const contents = this.messages?.map((message) => message instanceof QueryContent && message.content);
    const text = contents?.find((content) => typeof content === 'string');
    if (text) return `${request} String Error ${text}`;
    return this.requestInfoStack ? `${request}\n${this.requestInfoStack}` : request;
  }
}

addCustomIpcErrorToJson((error) => {
  if (error instanceof ApiClientError)
    return { type: 'ApiClientError', err: { ...error, messages: undefined } };
  if (error instanceof ErrorMessage) return { type: 'ErrorMessage', err: { ...error } };
  return undefined;
});
addCustomIpcErrorFromJson((type, { err }) => {
  if (type === 'ApiClientError') return ApiClientError.deepCopy(err as ApiClientError);
  if (type === 'ErrorMessage') return ErrorMessage.deepCopy(err as ErrorMessage);
  return undefined;
});

function extractErrorMessage(messages: readonly Answer[] = []): ErrorMessage | undefined {
  for (const message of messages) {
    const found = message instanceof QueryContent ? (message.content as unknown) : message;
    if (found instanceof ErrorMessage) return found;
  }
  return undefined;
}

/** A connection's own failures are told from the server's by their code. */
export function fromErrorMessage(
  request: RequestInfo,
  errorMessage: ErrorMessage | undefined,
  messages?: readonly Answer[],
): ApiClientError {
  if (!errorMessage) return new ApiClientError('ApiError', { ...request, messages });
  if (connectionFailures.has(errorMessage.error)) {
    return new ApiClientError(errorMessage.error as ConnectionErrorReason, request);
  }
  return new ApiClientError('ErrorResponse', { ...request, errorMessage, messages });
}

export interface Expectation {
  /** The exchange did not end regularly. */
  readonly failed: boolean;
  readonly singleResponse?: boolean;
  /** False inside a batch, whose first message has been judged before. */
  readonly expectResponse?: boolean;
}

/** What is wrong with the messages of an answer; nothing when they are as expected. */
export function apiClientError(
  request: RequestInfo,
  messages: readonly Answer[],
  { failed, singleResponse = false, expectResponse = true }: Expectation,
): ApiClientError | undefined {
  const fail = (type: ApiClientErrorType) => new ApiClientError(type, { ...request, messages });
  const errorMessage = extractErrorMessage(messages);
  if (failed || errorMessage) return fromErrorMessage(request, errorMessage, messages);

  const [first, ...rest] = messages;
  if (!first) return new ApiClientError('NoResponse', request);
  const contents = expectResponse ? rest : messages;
  if ((expectResponse && !(first instanceof Response)) || !contents.every(isPlainContent)) {
    return fail('UnexpectedMessages');
  }
  if (first instanceof Response && first.status !== 'Success') return fail('ErrorStatus');
  return singleResponse && rest.length ? fail('UnexpectedMessages') : undefined;
}

const isPlainContent = (message: Answer): boolean =>
  message instanceof QueryContent && !(message instanceof Response) && !(message instanceof Query);

const keys: Readonly<Record<ApiClientErrorType, string>> = {
  ApiError: 'generic.error.apiError',
  NoResponse: 'generic.error.noResponse',
  ErrorResponse: 'generic.error.errorResponse',
  ErrorStatus: 'generic.error.errorStatus',
  UnexpectedMessages: 'generic.error.unexpectedMessages',
  UnexpectedMessageCount: 'generic.error.unexpectedMessageCount',
  UnexpectedResponseContent: 'generic.error.unexpectedResponseContent',
  InvalidQuery: 'generic.error.invalidQuery',
  Disconnect: 'generic.error.disconnect',
  ConnectionError: 'generic.error.connectionError',
  Timeout: 'generic.error.timeout',
};

/** The translation key for what the user reads, with its arguments; spread it into `getTranslation`. */
export function apiClientErrorKey({ type, errorMessage }: ApiClientError): [key: string, args?: string[]] {
  const key = keys[type] ?? 'generic.error';
  if (type === 'ErrorResponse' || type === 'ApiError') {
    if (errorMessage?.msg) return [`${key}.msg`, [errorMessage.msg]];
    if (errorMessage?.error) return [`${key}.error`, [errorMessage.error]];
  }
  return [key];
}
