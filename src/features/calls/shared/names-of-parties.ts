import type { CallParticipant, Data } from '#api/contract/messages';
import { unnamedGuest } from '#features/webrtc/contract/webrtc';
import { shownName } from '#foundation/contract/formats';
import type { TranslateService } from '#foundation/contract/texts';
import type { ParticipantDisplay } from '../contract/call-model';

type Texts = Pick<TranslateService, 'getTranslation'>;

type Known = Pick<
  ParticipantDisplay,
  | 'anonymous'
  | 'internal'
  | 'displayName'
  | 'internalNumber'
  | 'externalNumber'
  | 'displayPersonId'
  | 'displayCompanyId'
>;

/** Guests come with nothing but a name, which they have chosen themselves: it may be that of a colleague. */
export const isGuest = (party: Known) =>
  !!party.displayName &&
  !party.anonymous &&
  !party.internal &&
  !party.internalNumber &&
  !party.externalNumber &&
  !(Number(party.displayPersonId) > 0) &&
  !(Number(party.displayCompanyId) > 0);

function guestName(name: string, texts: Texts): string {
  return texts.getTranslation('callCard.guest', [name === unnamedGuest ? '' : name]).trim();
}

/** What the server calls somebody at a call; nobody is to take a guest for a colleague. */
export function nameOfParty(party: Data<CallParticipant>, texts: Texts): string {
  const displayName = shownName(party.displayName);
  const known = { ...party, displayName, internal: !party.external };
  return isGuest(known) ? guestName(displayName, texts) : displayName;
}

const unreachable = {
  internalNumber: undefined,
  externalNumber: undefined,
  displayPersonId: undefined,
  displayCompanyId: undefined,
};

/** Makes parties what the user may see of them. */
export type PartyPresenter = (party: ParticipantDisplay) => ParticipantDisplay;

/** Guests see names, and can neither call nor look up anybody. */
export const partyPresenter =
  (texts: Texts, toGuest: boolean): PartyPresenter =>
  (party) => {
    const shown =
      !party.me && isGuest(party) ? { ...party, displayName: guestName(party.displayName!, texts) } : party;
    return toGuest ? { ...shown, ...unreachable } : shown;
  };
