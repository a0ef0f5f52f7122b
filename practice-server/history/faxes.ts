/*
 * Answers the requests to send, resend, stop and list faxes, and plays their transmission with a
 * timer. Each change goes through `put`, which stores a new copy, hands the message to the
 * company's data and tells the subscribers of the list. `send` and `act` both start a transmission
 * with `transmit`, which puts the fax twice: once as sending, and once as sent when the time is
 * up. In between, the identity of the stored object shows whether the fax is still the one that
 * was started.
 */
import { FaxMessage, HistoryCall } from '#api/messages/call-history';
import { OutgoingFaxAttachment } from '#api/messages/contacts';
import { FieldErrors, UpdateError, UpdateErrors } from '#api/messages/data-access';
import { Fax } from '#api/messages/devices';
import {
  HistoryOutgoingFax,
  OutgoingFaxHistoryListRequest,
  OutgoingFaxHistoryListResponse,
  OutgoingFaxMessage,
  OutgoingFaxMessageActionRequest,
  OutgoingFaxMessageActionResponse,
  OutgoingFaxMessageSendRequest,
  OutgoingFaxMessageSendResponse,
} from '#api/messages/outgoing-faxes';
import { EventDispatcher } from '#foundation/contract/events';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import type { Server } from '../server';
import { describeParty } from './describe';

/**
 * How long a fax stays in the state of sending, by the server's clock.
 */
const transmissionMsecs = 4000;

/**
 * Returned as the answer, not thrown, so that the message can be tied to the field it concerns.
 */
const refuse = (field: string, message: string) =>
  FieldErrors.of({
    fieldErrors: new Map([[field, UpdateErrors.of({ errors: [UpdateError.of({ message })] })]]),
  });

/** The faxes that people send; each of them arrives after a moment. */
export function faxPaths(server: Server): [string, Handler][] {
  const { calls, clock, company, history } = server;
  const device = Fax.of({ id: 901, name: 'Fax' });
  company.put('Device', device);
  const faxes = new Map<number, HistoryOutgoingFax>();
  const changed = new EventDispatcher<HistoryOutgoingFax>();
  // Stored faxes are replaced, not changed: the fields go into a copy of the message, and that
  // into a copy of the fax. The result is the very object in the map, which `transmit` needs for
  // its comparison.
  const put = (fax: HistoryOutgoingFax, fields: Partial<OutgoingFaxMessage>) => {
    const message = Object.assign(fax.outgoingFaxMessage!.deepCopy(), fields);
    const after = Object.assign(fax.deepCopy(), { outgoingFaxMessage: message });
    faxes.set(message.id, after);
    company.put('OutgoingFaxMessage', message);
    changed.trigger(after);
    return after;
  };
  const transmit = (fax: HistoryOutgoingFax) => {
    const startTime = clock.now();
    const pages = { outgoing: true, totalPages: 2 };
    const call = HistoryCall.of({
      id: history.newId(),
      startTime,
      openTime: startTime,
      outgoing: true,
      fax: true,
      faxMessage: FaxMessage.of({ ...pages, numPages: 1 }),
    });
    // Each try adds a call of its own to those before, so a fax that is resent once has two calls
    // and a `trycount` raised by two in all.
    const started = Object.assign(fax.deepCopy(), { calls: [...(fax.calls ?? []), call] });
    const trycount = fax.outgoingFaxMessage!.trycount + 1;
    const sending = put(started, { trycount, sending: true, stopped: false, processed: false });
    clock.after(transmissionMsecs, () => {
      // Stopping or resending has put another object in the meantime, and then this timer must not
      // finish the fax. Resent after 1000 ms, it is left alone by the first timer at 4000 and
      // completed by the second at 5000.
      if (faxes.get(sending.outgoingFaxMessage!.id) !== sending) return;
      const endTime = clock.now();
      const sent = sending.deepCopy();
      const faxMessage = FaxMessage.of({ ...pages, numPages: 2, success: true });
      // The last call is the one that this try has added; it gets its end and the full number of
      // pages.
      Object.assign(sent.calls!.at(-1)!, { endTime, faxMessage });
      put(sent, { sending: false, processed: true, sentOn: new Date(endTime) });
    });
  };

  const send: Handler = (content, { asker }) => {
    if (!(content instanceof OutgoingFaxMessageSendRequest)) throw new Refusal('INVALID_QUERY', 'Which fax?');
    const { userPersonId: personId = 0 } = requireLogin(asker).account.user;
    // Digits, blanks and + ( ) / - may occur. All numbers are looked at before the first fax is
    // made, so one wrong number keeps the whole request from being sent: with „030 1234“ and „12a“
    // neither goes out.
    const wrong = content.targetNumbers?.find((number) => /[^\d\s+()/-]/.test(number));
    if (wrong) return refuse('targetNumbers', `„${wrong}“ ist keine Faxnummer.`);
    const outgoingFaxMessageIds = (content.targetNumbers ?? []).map((targetNumber) => {
      const message = OutgoingFaxMessage.of({
        id: history.newId(),
        date: new Date(clock.now()),
        faxId: content.faxId,
        personId,
        targetNumber,
        attachments: [OutgoingFaxAttachment.of({ documentId: content.documentId })],
      });
      const target = calls.directory.find(targetNumber);
      const party = calls.directory.partyOf(personId);
      transmit(
        HistoryOutgoingFax.of({
          outgoingFaxMessage: message,
          sourceParticipant: describeParty({ party, personIds: [personId] }, { caller: true }),
          targetParticipant: target && Object.assign(describeParty(target), { faxDevice: true }),
        }),
      );
      // The copies that `transmit` stores keep this id, so it can be used to resend or stop the
      // fax.
      return message.id;
    });
    return OutgoingFaxMessageSendResponse.of({ outgoingFaxMessageIds });
  };

  const act: Handler = (content) => {
    if (!(content instanceof OutgoingFaxMessageActionRequest)) throw new Refusal('INVALID_QUERY', 'What?');
    // Answers for each id with an empty text if the fax was found, else with `NotFound`; one
    // unknown id doesn't hold up the others.
    const done = (ids: readonly number[] = [], run: (fax: HistoryOutgoingFax) => void) =>
      new Map(
        ids.map((id) => {
          const outgoingFaxMessage = company.get('OutgoingFaxMessage', id) as OutgoingFaxMessage | undefined;
          // A message that only the company's data has gets a fax around it, without calls or
          // participants; `put` then adds it to the map.
          const fax = faxes.get(id) ?? (outgoingFaxMessage && HistoryOutgoingFax.of({ outgoingFaxMessage }));
          if (fax) run(fax);
          return [id, fax ? '' : 'NotFound'] as const;
        }),
      );
    // `resend` is worked through before `stop`, so a fax named in both ends up stopped.
    return OutgoingFaxMessageActionResponse.of({
      resend: done(content.resend, transmit),
      stop: done(content.stop, (fax) => put(fax, { sending: false, stopped: true })),
    });
  };

  const list: Handler = (content, exchange) => {
    if (!(content instanceof OutgoingFaxHistoryListRequest))
      throw new Refusal('INVALID_QUERY', 'Which faxes?');
    const { userPersonId } = requireLogin(exchange.asker).account.user;
    const isMine = (fax: HistoryOutgoingFax) => fax.outgoingFaxMessage?.personId === userPersonId;
    if (exchange.subscribe) {
      // Subscribers hear of every later change to their own faxes, one at a time, until the
      // exchange ends.
      const stop = changed.on((fax) => {
        if (isMine(fax)) exchange.answer(OutgoingFaxHistoryListResponse.of({ updated: [fax] }));
      });
      exchange.onEnd(stop);
    }
    const { firstResult, maxResults } = content;
    // The map keeps the order in which faxes were first put, and a later change doesn't move them.
    // Reversed, the latest come first, and a fax that is resent keeps its place.
    const found = [...faxes.values()].filter(isMine).reverse();
    // With 3 faxes found, `firstResult` 0 and `maxResults` 2 the end is 2: two are returned and
    // there are more.
    const end = firstResult + maxResults;
    const full = found.slice(firstResult, end);
    return OutgoingFaxHistoryListResponse.of({ firstResult, maxResults, full, haveMore: found.length > end });
  };

  return [
    ['/voip/outgoingFaxMessage/send', send],
    ['/voip/outgoingFaxMessage/action', act],
    ['/voip/outgoingFaxMessage/history', list],
  ];
}
