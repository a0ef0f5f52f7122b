import { AddressBook } from '#api/messages/address-books';
import { CallCenterConfig } from '#api/messages/call-statistics';
import { ChatRoomInfo } from '#api/messages/chat-rooms';
import { ChatSendMarkRead } from '#api/messages/chat-sending';
import { Address, Person } from '#api/messages/contacts';
import { Team } from '#api/messages/organisation';
import { PresencePresenceStatus } from '#api/messages/presence';
import { GroupRoute, VoipRouteRing } from '#api/messages/routes';
import { address } from '../chat/delivery';
import { markRead } from '../chat/messages';
import type { ChatUser } from '../chat/users';
import { createEntry, describeParty } from '../history/describe';
import type { Server } from '../server';
import { domain } from './accounts';
import { companyId, groupId, phoneId, tenantId } from './ids';
import { day } from './past';
import { type PersonData, people } from './people';
import { setPhoneState } from './phone-states';

const second = 1000;
const agentsPerLine = 30;

/** Gives a company everything that belongs to so many colleagues: lines, rooms, customers and a past. */
export function grow(server: Server, colleagues: readonly PersonData[]): void {
  if (!colleagues.length) return;
  addLines(server, colleagues);
  addConversations(server, colleagues);
  addHistory(server, colleagues);
  addCustomers(server, colleagues);
  changeOften(server, colleagues.length / 100);
}

/** A hotline for every 250 colleagues, and a dashboard of all of them. */
function addLines({ company, callCenter, clock }: Server, colleagues: readonly PersonData[]): void {
  const agents = colleagues.slice(0, Math.ceil(colleagues.length / 25));
  const now = clock.now();
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  const routeIds = Array.from({ length: Math.ceil(colleagues.length / 250) }, (_, line) => {
    const [teamId, routeId, number] = [91_000 + line, 90_000 + line, String(300 + line)];
    const team = Array.from(
      { length: Math.min(agentsPerLine, agents.length) },
      (_, at) => agents[(line * 10 + at) % agents.length]!,
    );
    const name = `Hotline ${line + 1}`;
    const personsIds = team.map(({ id }) => id);
    const devicesIds = team.map(phoneId);
    const routesIds = [routeId];
    company.put(
      'Team',
      Team.of({ id: teamId, companyId, name, voipTeam: true, personsIds, devicesIds, routesIds }),
    );
    const owner = { companyId, groupId: groupId('Kundendienst') };
    company.put(
      'Route',
      GroupRoute.of({
        ...owner,
        id: routeId,
        name,
        routeType: 'Queue',
        internalNumber: number,
        teamsIds: [teamId],
        voipRouteRings: [VoipRouteRing.of({ id: routeId, teamsIds: [teamId] })],
      }),
    );
    callCenter.lines.push({ number, agents: team });
    for (let at = 0; at < 600; at++) {
      const answered = at % 6 > 0;
      callCenter.calls.push({
        startTime: midnight + ((now - midnight) * at) / 600,
        routeId,
        ringMs: 3000 + ((at * 37) % 40_000),
        voiceMs: answered ? 60_000 : 0,
        end: answered ? 'accepted' : 'cancelled',
        agentId: answered ? team[at % team.length]!.id : undefined,
        caller: `+49 231 ${55_000 + (at % 190)}`,
      });
    }
    return routeId;
  });
  const today = { from: 0, fromToday: true, to: day, toToday: true };
  const boxes = { box1: ['CallStatus', 'TotalCalls'], box2: ['AvgRingDuration', 'Agents'] };
  const items = [
    { id: 1, type: 'Summary', routeIds },
    ...routeIds.map((routeId) => ({ id: routeId, type: 'Route', routeId, ...today, ...boxes })),
    { id: 2, type: 'Agents', routeIds },
    { id: 3, type: 'ActiveCalls' },
    { id: 4, type: 'Routes', ...today, routeIds },
  ];
  const groupsIds = [groupId('Kundendienst')];
  const json = JSON.stringify({ items });
  company.put('CallCenterConfig', CallCenterConfig.of({ id: 3, name: 'Alle Hotlines', groupsIds, json }));
}

/** Lena is in all rooms, and has talked with many. */
function addConversations({ chat, clock }: Server, colleagues: readonly PersonData[]): void {
  const userOf = (login: string): ChatUser => chat.users.get(`${login}@${domain}`)!;
  const [lena, jonas] = [userOf('lena'), userOf('jonas')];
  const users = colleagues.map(({ login }) => userOf(login));
  const rooms = Array.from({ length: Math.ceil(colleagues.length / 17) }, (_, at) => {
    const members = Array.from(
      { length: 49 },
      (_, member) => users[(at * 97 + member * 101) % users.length]!.jid,
    );
    const info = ChatRoomInfo.of({ name: `Projekt ${at + 1}`, categories: [`Bereich ${at % 12}`] });
    return chat.rooms.create(members[0]!, info, [lena.jid, ...members]);
  });

  const partners = users.slice(0, Math.ceil(users.length * 0.3));
  const count = colleagues.length * 4;
  const until = clock.now() - day / 2;
  const texts = [
    'Kannst du das bitte prüfen?',
    'Danke, erledigt.',
    'Das Angebot geht heute noch raus.',
    'Ja',
  ];
  for (let at = 0; at < count; at++) {
    const room = at % 4 === 0 ? rooms[(at >> 2) % rooms.length] : undefined;
    const partner = at % 4 === 1 ? jonas : partners[at % partners.length]!;
    const sender = room
      ? chat.users.get([...room.members][at % room.members.size]!)!
      : at & 2
        ? partner
        : lena;
    const receiver = room ? room.jid : sender === lena ? partner.jid : lena.jid;
    const date = until - (count - at) * 20 * second;
    const message = address(chat, sender, receiver, { groupChat: !!room, date, text: texts[(at >> 2) % 4] });
    const id = chat.newId();
    chat.archive.add(Object.assign(message, { stableId: `m${id}`, databaseId: `${id}` }));
  }
  for (const { jid } of [...rooms, ...partners, jonas])
    markRead(chat, lena, ChatSendMarkRead.of({ jid, date: until }));
}

function addHistory({ calls, clock, history }: Server, colleagues: readonly PersonData[]): void {
  const partyOf = (extension: string) => describeParty(calls.directory.find(extension)!);
  const lena = partyOf('120');
  const others = colleagues.slice(0, 300).map(({ extension }) => partyOf(extension));
  const count = colleagues.length * 4;
  for (let at = 0; at < count; at++) {
    const startTime = clock.now() - day / 2 - (count - at) * 300 * second;
    const talked = at % 4 ? 30_000 + ((at * 997) % 900_000) : 0;
    const other = others[at % others.length]!;
    const [source, target] = at % 2 ? [lena, other] : [other, lena];
    const entry = createEntry(history.newId(), `l${at}_0`, {
      startTime,
      openTime: talked ? startTime + 9000 : 0,
      endTime: startTime + 9000 + talked,
      callClosedReason: talked ? 'Ended' : 'Canceled',
      source,
      target,
    });
    history.put(entry);
  }
}

function addCustomers({ company }: Server, colleagues: readonly PersonData[]): void {
  const books = 20;
  for (let book = 0; book < books; book++) {
    company.put('AddressBook', AddressBook.of({ id: 92_000 + book, name: `Kunden ${book + 1}` }));
  }
  for (let at = 0; at < colleagues.length * 4; at++) {
    const { first: firstName, last } = colleagues[(at * 13) % colleagues.length]!;
    const id = 10_000_000 + at;
    const personAddress = Address.of({ id, phone1: `+49 30 ${7_000_000 + at}` });
    const owner = { tenantId, addressBookId: 92_000 + (at % books), customerRelation: 'Current' } as const;
    company.put('Contact', Person.of({ ...owner, id, firstName, lastName: `${last} ${at}`, personAddress }));
  }
}

let stopChanges = () => {};

/** So many times a second, somebody begins or ends a call, leaves or comes back; 0 ends that. */
export function changeOften({ chat, company, clock }: Server, perSecond: number): void {
  stopChanges();
  if (!perSecond) return;
  // Whoever may be logged in does so themselves.
  const hired = people.filter(({ login }) => login.startsWith('colleague'));
  const present = (hired.length ? hired : people).filter(
    ({ role, chats, login }) => role !== 'none' && chats && login !== 'lena',
  );
  const pause = second / perSecond;
  const begin = clock.now();
  let count = 0;
  const change = () => {
    const person = present[(count * 7919) % present.length]!;
    const user = chat.users.get(`${person.login}@${domain}`)!;
    if (++count % 4 === 0) {
      const status = chat.statusOf(user.jid).status === 'Away' ? 'Online' : 'Away';
      chat.setStatus(user, PresencePresenceStatus.of({ online: true, status }));
    } else {
      const before = company.get('PersonPhoneStatus', person.id) as
        | { readonly talking?: boolean }
        | undefined;
      const talking = !before?.talking;
      setPhoneState(company, person, { talking, talkingSince: talking ? clock.now() : 0 }, clock.now());
    }
  };
  const catchUp = () => {
    stopChanges = clock.after(pause, catchUp);
    // Timers come late, on a slow machine most of all.
    const due = (clock.now() - begin) / pause;
    while (count < due) change();
  };
  stopChanges = clock.after(pause, catchUp);
}
