import { computed, DestroyRef, Injectable, inject, signal } from '@angular/core';
import { MultifactorAuthenticationClientService } from '#api/clients/multifactor-authentication';
import { ApiClientService } from '#api/contract/api-client';
import {
  MfaAuthenticationInvalidCodeResponseContent,
  MfaAuthenticationQueryContent,
  MfaAuthenticationResponseContentComplete,
  MfaAuthenticationSentCodeStateResponseContent,
  type SendCodeVerificationChallengeState,
} from '#api/messages/login-flow';
import { getLogger } from '#foundation/contract/logging';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { MfaMethodEntry } from '../login-model';

type SentCode = Omit<MfaMethodEntry, 'template'>;

/** By the state in which the server leaves a code. */
const problems: Readonly<Record<string, string>> = {
  SendFailed: 'login.mfa.SendCode.failed',
  RateLimit: 'login.mfa.SendCode.tooOften',
} satisfies { readonly [State in SendCodeVerificationChallengeState]?: string };

const log = getLogger('SecondFactor');

/** The second factor of the login that is under way: the ways to prove it, and the proof. */
@Injectable()
export class SecondFactor {
  private readonly api = inject(ApiClientService);
  private readonly client = new MultifactorAuthenticationClientService(this.api);
  private readonly connectionStatus = dataEventToSignal(this.api.onConnectionStatus);
  private readonly sent = signal<ReadonlyMap<string, SentCode>>(new Map());

  readonly methods = computed<readonly MfaMethodEntry[]>(() =>
    (this.connectionStatus()?.mfaAuthMethods ?? []).map((template) => ({
      template,
      ...this.sent().get(template.id),
    })),
  );

  constructor() {
    // Codes are good for one session only.
    inject(DestroyRef).onDestroy(this.api.onConnectionReset.on(() => this.sent.set(new Map())));
  }

  /** A code by mail, for instance; the answer says when and for whom it was asked. */
  async triggerSend({ template }: MfaMethodEntry): Promise<void> {
    const selectAuthMethodId = template.id;
    const answer = await this.ask(MfaAuthenticationQueryContent.of({ selectAuthMethodId }));
    if (!(answer instanceof MfaAuthenticationSentCodeStateResponseContent)) {
      this.note(selectAuthMethodId, { problem: 'login.mfa.SendCode.failed' });
      return;
    }
    const { requestDateFormatted: sentAt, ip: sentIp, useragent: sentUserAgent, state = '' } = answer;
    const problem = problems[state];
    const sent = { sentAt, sentIp, sentUserAgent, problem };
    this.note(answer.authMethodId ?? selectAuthMethodId, problem ? { problem } : sent);
  }

  async submit(solution: string, trustDevice: boolean): Promise<'complete' | 'invalid' | 'failed'> {
    const answer = await this.ask(MfaAuthenticationQueryContent.of({ solution, trustDevice }));
    if (answer instanceof MfaAuthenticationInvalidCodeResponseContent) return 'invalid';
    return answer instanceof MfaAuthenticationResponseContentComplete ? 'complete' : 'failed';
  }

  private note(method: string, code: SentCode): void {
    this.sent.update((sent) => new Map(sent).set(method, { ...sent.get(method), ...code }));
  }

  private async ask(content: MfaAuthenticationQueryContent): Promise<unknown> {
    try {
      return await this.client.authenticate(content);
    } catch (error) {
      log.reason('The second factor could not be sent', error)();
      return undefined;
    }
  }
}
