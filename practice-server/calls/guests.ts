import { randomUUID } from 'node:crypto';
import {
  CallParty,
  type CallSignal,
  GuestCallSubscribeQueryContent,
  GuestCallSubscribeResponse,
} from '#api/messages/call-signals';
import { type Handler, Refusal } from '../queries/exchange';
import type { Server } from '../server';

/** Whom somebody without an account may call, by what stands in the link that was sent. */
export class Invitations {
  private readonly numbers = new Map<string, string>();

  /** The part of the link behind the address of our pages. */
  create(number: string): string {
    const data = randomUUID();
    this.numbers.set(data, number);
    return `?guestData=${data}&guestDataSig=practice`;
  }

  numberOf(data: string | undefined): string | undefined {
    return this.numbers.get(data ?? '');
  }
}

/** Makes a phone for a guest, which can call whoever has invited them. */
export const guestPhone =
  (server: Server): Handler =>
  (content, exchange) => {
    const { calls, clients, invitations } = server;
    const { installation, invitation, uuid } = exchange.asker;
    if (!(content instanceof GuestCallSubscribeQueryContent))
      throw new Refusal('INVALID_QUERY', 'Who calls?');
    if (!invitations.numberOf(invitation))
      throw new Refusal('ACCESS_DENIED', 'This invitation is not valid.');
    // Calls outlast a session that is lost.
    const loginId = `guest-${installation ?? uuid}-${invitation}`;
    const party = CallParty.of({ preferredDisplayName: content.displayName });
    const line = {
      session: uuid,
      push: (signal: CallSignal) => exchange.answer(signal),
      isOpen: () => clients.find(uuid)?.session.connected ?? false,
    };
    if (exchange.subscribe)
      exchange.onEnd(
        calls.phones.register({ loginId, personId: 0, party, deviceIds: [], direct: true }, line),
      );
    return GuestCallSubscribeResponse.of({ loginId, registeredDeviceId: loginId });
  };
