import type { TransportPlatform } from './platform';

export interface HttpAnswer {
  /** 0 when no answer came at all. */
  readonly status: number;
  readonly success: boolean;
  /** Absent when the answer was no JSON. */
  readonly reply?: unknown;
  readonly error?: unknown;
}

interface HttpOptions {
  readonly method?: 'GET' | 'POST';
  readonly form?: Params;
  readonly timeoutMsecs: number;
  /** Lets the request outlive its page. */
  readonly keepalive?: boolean;
  /** Breaks it off. */
  readonly obsolete?: AbortSignal;
}

export type Params = Readonly<Record<string, string | number | boolean | undefined>>;

/** Never fails: whatever went wrong is an answer, too. */
export async function request(
  { fetch, clock }: Pick<TransportPlatform, 'fetch' | 'clock'>,
  url: string,
  { method, form, timeoutMsecs, keepalive, obsolete }: HttpOptions,
): Promise<HttpAnswer> {
  const limit = new AbortController();
  const stop = clock.after(timeoutMsecs, () => limit.abort(new Error('Timeout')));
  obsolete?.addEventListener('abort', () => limit.abort(obsolete.reason));
  try {
    const response = await fetch(url, {
      method,
      body: form && encode(form),
      credentials: 'include',
      keepalive,
      signal: limit.signal,
    });
    return { status: response.status, success: response.ok, reply: parse(await response.text()) };
  } catch (error) {
    return { status: 0, success: false, error };
  } finally {
    stop();
  }
}

export const withParams = (url: string, params: Params) => `${url}?${encode(params)}`;

/** Leaves out what has no value, so that the server never reads "undefined". */
function encode(params: Params): URLSearchParams {
  const present = Object.entries(params).filter(([, value]) => value !== undefined);
  return new URLSearchParams(present.map(([name, value]) => [name, String(value)]));
}

/** The fields of whatever the server sent; none when it is no object. */
export const fieldsOf = (reply: unknown): Readonly<Record<string, unknown>> =>
  reply && typeof reply === 'object' ? (reply as Record<string, unknown>) : {};

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
