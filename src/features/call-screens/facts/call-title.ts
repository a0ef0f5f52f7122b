import { computed, inject, type Signal } from '@angular/core';
import { type Call, ConferenceCallHelper, otherParty, ownParty } from '#features/calls/contract/call-model';
import { injectSalutation } from '#features/people/shared/salutation';
import { TranslateService } from '#foundation/contract/texts';
import { CallPlaces } from '../places/call-places';
import { callName } from '../shared/call-state';

/** What stands above a call: with whom the user talks, or that it is a conference. */
export function injectCallTitle(call: () => Call): Signal<string> {
  const texts = inject(TranslateService);
  const places = inject(CallPlaces);
  const salutation = injectSalutation(() =>
    ownParty(call()) && !call().conferenceId ? otherParty(call())?.displayPersonId : undefined,
  );
  return computed(() => {
    const { conferenceId } = call();
    // The room may be named in the call of another member only.
    const members = places.calls().filter((other) => other.conferenceId === conferenceId);
    if (conferenceId) return conferenceName([call(), ...members], texts);
    const name = callName(call()) || texts.getTranslation('callCard.anonymous');
    return `${salutation()} ${name}`.trim();
  });
}

/** Only rooms have a name of their own; otherwise it would be that of whoever began the conference. */
export function conferenceName(
  calls: readonly Call[],
  texts: Pick<TranslateService, 'getTranslation'>,
): string {
  const room = ConferenceCallHelper.findConferenceRoomParticipant(calls);
  const name = room?.pvxParticipant?.conferenceDevice ? room.displayName : undefined;
  return name || texts.getTranslation('callCard.tool.Conference');
}
