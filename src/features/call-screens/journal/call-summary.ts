import type { CallParticipant } from '#api/messages/active-calls';
import type { HistoryCall } from '#api/messages/call-history';
import type { OutsideCompany } from '#features/people/shared/outside-company';
import { DateHelper } from '#foundation/contract/dates';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { TranslateService } from '#foundation/contract/texts';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';

export interface SummaryNames {
  readonly texts: Pick<TranslateService, 'getTranslation' | 'getDurationLocaleString'>;
  readonly displays: Pick<EntityDisplayService, 'get'>;
  readonly companyOf: OutsideCompany;
}

export interface CallSummary {
  readonly subject: string;
  readonly body: string;
}

export const mailOf = ({ subject, body }: CallSummary): string =>
  `mailto:?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;

/** What one side of a past call is called in a text. */
function callParticipantDisplay(
  party: CallParticipant | undefined,
  { displays, companyOf, texts }: SummaryNames,
): string {
  if (!party || party.anonymous) return texts.getTranslation('callCard.anonymous');
  const { internalNumber, externalNumber, displayPersonId, displayCompanyId, routeId } = party;
  if (
    PhonenumberHelper.isSpecialNumber(internalNumber ?? '') ||
    PhonenumberHelper.isSpecialNumber(externalNumber ?? '')
  )
    return '';
  const person = displays.get('Person', displayPersonId)?.fullDisplay;
  const company = companyOf(displayCompanyId);
  const [active, ...others] = person ? [] : (party.activePersonIds ?? []);
  const speaker = others.length ? undefined : displays.get('Person', active)?.fullDisplay;
  const withSpeaker = (text: string) => (speaker ? `${text} (${speaker})` : text);
  const known = [person, company?.shortDisplay || company?.fullDisplay].filter(Boolean).join(' ');
  if (known) return withSpeaker([known, externalNumber].filter(Boolean).join(' '));
  const route = party.routeVisible ? displays.get('Route', routeId)?.fullDisplay : undefined;
  return withSpeaker(
    route || party.displayName || internalNumber || externalNumber || party.dialedNumber || '',
  );
}

/** Those to whom a call went one after the other; of many, the first and the last two. */
function targetChain(names: readonly string[]): readonly string[] {
  const chain = names.filter((name, i) => name && name !== names[i - 1]);
  return chain.length > 4 ? [...chain.slice(0, 2), '...', ...chain.slice(-2)] : chain;
}

const referred = (names: readonly string[]) => names.filter(Boolean).join(' ~> ');

/** A past call with its notes, to be sent to somebody. */
export function getCallJournalDetails(call: HistoryCall, names: SummaryNames): CallSummary {
  const { texts } = names;
  const nameOf = (party: CallParticipant | undefined) => (party ? callParticipantDisplay(party, names) : '');
  const source = referred([nameOf(call.referSourceParticipant), nameOf(call.sourceParticipant)]);
  const targets = targetChain((call.targetParticipants ?? []).map((party) => nameOf(party)));
  const referTarget = nameOf(call.referTargetParticipant);
  const last = referTarget || (targets.length > 1 ? targets.at(-1) : undefined);
  const duration = call.endTime - (call.openTime || call.startTime);

  const kind = call.fax ? 'fax' : 'mail';
  const { projectCode, details } = call.callJournal ?? {};
  const line = (key: string, text: string | undefined) =>
    text ? `${texts.getTranslation(key)}: ${text.replaceAll('\r\n', '\n')}` : undefined;
  const journal = [
    line('callJournal.projectCode.label', projectCode),
    line('callJournal.details.label', details),
  ];
  return {
    subject: texts.getTranslation(`callJournal.${kind}.subject`, [
      source,
      [targets[0], last].filter(Boolean).join(' -> '),
      DateHelper.formatDateTime(call.startTime, 'Long'),
    ]),
    body: texts.getTranslation(`callJournal.${kind}.body`, [
      source,
      referred([targets.join(' -> '), referTarget]),
      DateHelper.formatDate(call.startTime, 'Short'),
      DateHelper.formatTime(call.startTime, 'Short'),
      // How long it took to send is nobody's concern.
      ...(call.fax
        ? []
        : [texts.getDurationLocaleString(duration, { hours: true, minutes: true, seconds: true })]),
      journal.filter(Boolean).join('\n\n'),
    ]),
  };
}
