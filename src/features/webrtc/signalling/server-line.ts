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
import { getLogger } from '#foundation/contract/logging';

/** Whose words are sent. */
interface Speaker {
  readonly dialogId: string;
  readonly terminated: boolean;
  /** The server has ended it as well. */
  readonly endedThere: boolean;
}

const pause = 500;
/** With twice the pause each time, this is some minutes. */
const mostGoodbyes = 10;

const log = getLogger('ServerLine');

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
    isWanted = () => true,
  ): Promise<CallSendResponse> {
    const { dialogId } = call;
    const callSignal = CallSignal.of({ ...fields, dialogId, signalType });
    const isGoodbye = signalType === 'Bye';
    const say = async () =>
      expectSuccess(
        await this.send(call, { callSignal }, () => isGoodbye || (!call.terminated && isWanted())),
      );
    try {
      const response = await say();
      if (response.signal) this.onSignal(response.signal);
      return response;
    } catch (error) {
      if (isGoodbye) void this.insist(call, say);
      throw error;
    }
  }

  /** Otherwise the server would keep the far end in a call that is over here. */
  private async insist(call: Speaker, say: () => Promise<unknown>): Promise<void> {
    for (let i = 0; i < mostGoodbyes; i++) {
      await this.wait(pause * 2 ** i);
      if (call.endedThere) return;
      try {
        await say();
        return;
      } catch (error) {
        log.d('The end of a call was refused again', error)();
      }
    }
  }

  private wait(msecs: number): Promise<void> {
    return new Promise((resolve) => void this.clock.after(msecs, resolve));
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
        await this.wait(pause);
      }
    }
  }
}

function expectSuccess(response: CallSendResponse): CallSendResponse {
  const { success, errorMessage } = response;
  if (!success) throw RejectionReason.internal(errorMessage || 'The server refused', errorMessage);
  return response;
}
