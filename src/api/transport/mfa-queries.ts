import type { ReceivedMessage, SendResult } from '../contract/connection';
import { fieldsOf } from './http';

export interface MfaRequest {
  /** Keeps the query open for further answers. */
  readonly subscribe: boolean;
  readonly selectAuthMethodId?: string;
  readonly solution?: string;
  readonly trustDevice?: boolean;
}

export interface SentCode {
  readonly authMethodId?: string;
  readonly requestDate?: unknown;
  readonly requestDateFormatted?: string;
  readonly ip?: string;
  readonly useragent?: string;
  readonly state?: string;
}

export interface MfaCallbacks {
  /** The query has ended; the text says why. */
  onDone(reason: string): void;
  onSuccess?(): void;
  onInvalidCode?(errorMessage: string | undefined): void;
  onCodeSent?(code: SentCode): void;
  onTrustedDevice?(trusted: boolean): void;
}

const connectionReset = 'connection reset';

/** The connection's own questions about a second factor, while nobody is logged in who could ask them. */
export class MfaQueries {
  private count = 0;
  private readonly pending = new Map<string, MfaCallbacks>();

  constructor(private readonly send: (json: string) => Promise<SendResult>) {}

  authenticate({ subscribe, ...request }: MfaRequest, callbacks: MfaCallbacks): { cancel(): void } {
    const id = `mfaQuery${++this.count}`;
    this.pending.set(id, callbacks);
    const content = { t: 'MfaAuthenticationQueryContent', ...request };
    void this.send(JSON.stringify({ p: '/mfa/auth', l: 0, sub: subscribe, c: content, id })).then(
      (result) => result !== 'Acknowledged' && this.end(id, `send error ${result}`),
    );
    return {
      cancel: () => {
        if (this.pending.has(id)) void this.send(JSON.stringify({ id, cancel: 1 }));
        this.end(id, connectionReset);
      },
    };
  }

  /** Takes the answers to these questions and leaves everything else. */
  take(message: ReceivedMessage): boolean {
    if (!this.pending.size || !('json' in message)) return false;
    const { id, st, c } = fieldsOf(message.json);
    const callbacks = typeof id === 'string' && this.pending.get(id);
    if (!callbacks) return false;
    if (tell(callbacks, fieldsOf(c)) || st === 'S') return true;
    if (st === 'C') this.end(id, 'Cancelled');
    else if (st === 'E')
      this.end(id, c ? `Error: ${typeof c === 'string' ? c : JSON.stringify(c)}` : 'Error');
    else this.end(id, 'Done');
    return true;
  }

  /** A new session knows none of them. */
  reset(): void {
    for (const id of [...this.pending.keys()]) this.end(id, connectionReset);
  }

  private end(id: string, reason: string): void {
    const callbacks = this.pending.get(id);
    this.pending.delete(id);
    callbacks?.onDone(reason);
  }
}

/** Passes on a content that somebody listens to. */
function tell(callbacks: MfaCallbacks, { t, ...content }: Readonly<Record<string, unknown>>): boolean {
  if (t === 'MfaAuthenticationResponseContentComplete' && callbacks.onSuccess) callbacks.onSuccess();
  else if (t === 'MfaAuthenticationInvalidCodeResponseContent' && callbacks.onInvalidCode) {
    callbacks.onInvalidCode(content.errorMessage as string | undefined);
  } else if (t === 'MfaAuthenticationSentCodeStateResponseContent' && callbacks.onCodeSent) {
    callbacks.onCodeSent(content);
  } else if (t === 'MfaAuthenticationSetTrustedDeviceContent' && callbacks.onTrustedDevice) {
    callbacks.onTrustedDevice(content.trustedDevice === true);
  } else return false;
  return true;
}
