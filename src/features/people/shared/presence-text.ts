import { nameOfParty } from '#features/calls/shared/names-of-parties';
import { JidHelper } from '#foundation/contract/jids';
import type { TranslateService } from '#foundation/contract/texts';
import type { PersonPresence, RoutePresence } from '../contract/presence';
import { writtenMessage } from '../contract/status-messages';
import { presenceSignOf } from './presence-sign';

type Texts = Pick<TranslateService, 'getTranslation'>;

/** What the sign leaves open, by the sign and the status in the chat. */
const besideSign: Readonly<Record<string, string>> = {
  'dnd Online': 'people.phone.dnd',
  'dnd Away': 'people.phone.dnd',
  'online Dnd': 'people.chat.dnd',
  'chat Online': 'presence.chat',
};

/** What one reads below a name; nothing where the sign at the picture says it all. */
export function describePresence(person: PersonPresence, texts: Texts, myPersonId?: number): string {
  const say = (key: string, name?: string) => texts.getTranslation(key, name ? [name] : []);
  const { phoneStatus: phone, ringingStatus, simplePhoneStatus } = person;
  const other = phone?.callParticipant;
  const otherName = nameOfOther(person, texts);

  if (person.typingIndication === 'Active') return say('timeline.typing');
  if (ringingStatus === 'RingingIncoming')
    return otherName ? say('people.ringing.by', otherName) : say('people.ringing');
  if (simplePhoneStatus === 'Talking') {
    if (myPersonId && other?.activePersonIds?.includes(myPersonId)) return say('people.talking.withYou');
    if (!otherName) return say('people.talking');
    const isRoom = JidHelper.isRoomConferenceNumber(other?.externalNumber);
    return say(isRoom ? 'people.talking.inRoom' : 'people.talking.with', otherName);
  }
  if (ringingStatus === 'RingingOutgoing')
    return otherName ? say('people.calling.to', otherName) : say('people.calling');
  const words = person.chatStatusMessage || writtenMessage(phone?.message);
  // Others learn more from what somebody says of it; whoever has set it must not forget it.
  if (phone?.redirected && (!words || (!!myPersonId && person.personId === myPersonId)))
    return describeRedirection(person, texts);
  if (person.contact?.pendingIn && !person.contact.visible) return say('people.recents.request');
  const beside = besideSign[`${presenceSignOf(person)} ${person.chatStatus}`];
  if (words || beside) return [words, beside && say(beside)].filter(Boolean).join(' · ');
  if (simplePhoneStatus === 'BusyReworking') return say('people.reworking');
  return person.contact?.pendingOut ? say('app.presence.invite.pending') : '';
}

function nameOfOther({ phoneStatus }: PersonPresence | RoutePresence, texts: Texts): string | undefined {
  const other = phoneStatus?.callParticipant;
  return (other && nameOfParty(other, texts)) || other?.externalNumber;
}

/** Where somebody's calls go, if they go elsewhere. */
export function describeRedirection({ phoneStatus: phone }: PersonPresence, texts: Texts): string {
  if (!phone?.redirected) return '';
  return phone.redirectedToNumber
    ? texts.getTranslation('presence-status-indicator.redirectedTo', [phone.redirectedToNumber])
    : texts.getTranslation('people.redirected');
}

/** The same for a line. */
export function describeRoute(line: RoutePresence, texts: Texts): string {
  const { isOfGroup, phoneStatus: phone } = line;
  const otherName = nameOfOther(line, texts);
  if (phone?.ringingIncomingCall && otherName) return texts.getTranslation('people.ringing.by', [otherName]);
  if (phone?.redirectedToNumber)
    return texts.getTranslation('presence-status-indicator.redirectedTo', [phone.redirectedToNumber]);
  if (phone && isOfGroup && phone.routeStatus !== 'Offline')
    return texts.getTranslation('people.line.agents', [phone.availableAgentCount]);
  if (phone?.talking && otherName) return texts.getTranslation('people.talking.with', [otherName]);
  return writtenMessage(phone?.message) ?? '';
}
