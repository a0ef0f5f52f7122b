import type { WebRtcClientService } from '#api/clients/functions';
import { ApiClientError } from '#api/contract/api-client-error';
import type { Fields } from '#api/contract/messages';
import {
  CallSendQueryContent,
  type CallSendResponse,
  CallSignal,
  type GuestInvite,
  type Invite,
  type SignalType,
} from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';

/** Whose words are sent. */
interface Speaker {
  readonly dialogId: string;
  readonly terminated: boolean;
}

const pause = 500;

/** What the calls tell the server. Sound and pictures go on without a line, so a lost one only delays it. */
export class ServerLine {
  constructor(
    private readonly client: WebRtcClientService,
    private readonly clock: Clock,
    private readonly loginId: () => string | undefined,
    private readonly onSignal: (signal: CallSignal) => void,
  ) {}

  /** Only once: nobody wants to have called twice. */
  async invite(invite: Invite | GuestInvite): Promise<CallSendResponse> {
    invite.loginId = this.loginId();
    return expectSuccess(await this.client.invite(invite));
  }

  /** Fails when the server refuses; a signal in its answer counts like any other. */
  async sendSignal(
    call: Speaker,
    signalType: SignalType,
    fields: Fields<CallSignal> = {},
  ): Promise<CallSendResponse> {
    const { dialogId } = call;
    const callSignal = CallSignal.of({ ...fields, dialogId, signalType });
    const isWanted = () => !call.terminated || signalType === 'Bye';
    const response = expectSuccess(await this.send(call, { callSignal }, isWanted));
    if (response.signal) this.onSignal(response.signal);
    return response;
  }

  async send(
    call: Speaker,
    content: Fields<CallSendQueryContent>,
    isWanted = () => !call.terminated,
  ): Promise<CallSendResponse> {
    for (;;) {
      const query = CallSendQueryContent.of({ ...content, loginId: this.loginId(), dialogId: call.dialogId });
      try {
        return await this.client.send(query);
      } catch (error) {
        const lineLost = error instanceof ApiClientError && error.isConnectionFailure;
        if (!lineLost || !isWanted()) throw error;
        await new Promise<void>((resolve) => this.clock.after(pause, resolve));
      }
    }
  }
}

function expectSuccess(response: CallSendResponse): CallSendResponse {
  const { success, errorMessage } = response;
  if (!success) throw RejectionReason.internal(errorMessage || 'The server refused', errorMessage);
  return response;
}
