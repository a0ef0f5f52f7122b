/*
 * Fills a call history with example calls: a written list for today and yesterday, and a computed
 * one for the days 2 to 59 before. Both consist of rows with two numbers, a time and the seconds
 * of talk. For each row the numbers are looked up in the directory, an entry is made, details such
 * as a voice message or a fax are added, and the result is stored. Nothing is left to chance, and
 * times count back from the given moment.
 */
import { CallJournal } from '#api/messages/active-calls';
import {
  CallbackRequest,
  CallRecording,
  FaxMessage,
  type HistoryCall,
  VoiceBoxMessage,
} from '#api/messages/call-history';
import type { Directory, Target } from '../calls/directory';
import { voiceMailId } from '../company/ids';
import { createPast } from '../company/past';
import { people } from '../company/people';
import { createEntry, describeParty } from './describe';
import type { CallHistory } from './history';

/**
 * What a row may have beyond the plain call. addDetails turns these into parts of the entry,
 * except answeredBy, which is needed earlier, when the target is described. A zero or false counts
 * as absent.
 */
interface More {
  readonly journal?: string;
  readonly voiceMessageSeconds?: number;
  readonly faxPages?: number;
  readonly recorded?: boolean;
  readonly callback?: boolean;
  /** Who took a call that rang at several phones. */
  readonly answeredBy?: string;
}

/** Without seconds of talk nobody answered. */
type Row = readonly [
  daysAgo: number,
  time: string,
  from: string,
  to: string,
  talkedSeconds: number,
  more?: More,
];

const weidenfeller = '+49 231 55010-12';
const grossmann = '+49 231 55010';
const unknown = '+49 30 901820-77';

/**
 * Kept from the newest to the oldest, because addSampleCalls turns the whole list round before it
 * hands out ids. A new row belongs at its place in time.
 */
const lately: readonly Row[] = [
  [0, '11:08', '141', '143', 0, { voiceMessageSeconds: 21 }],
  [
    0,
    '10:41',
    weidenfeller,
    '200',
    194,
    { answeredBy: 'Miriam', journal: 'Störung im Lager, Techniker kommt um 15 Uhr.' },
  ],
  [0, '10:05', '141', '120', 0, { voiceMessageSeconds: 38 }],
  [0, '09:52', '143', '141', 305],
  [
    0,
    '09:30',
    grossmann,
    '143',
    742,
    { recorded: true, journal: 'Vertrag ist unterschrieben, Start am 15.' },
  ],
  [0, '09:04', unknown, '200', 0, { callback: true }],
  [0, '08:47', '120', '154', 63],
  [
    1,
    '16:48',
    '141',
    '120',
    372,
    { journal: 'Angebot Leitstelle: Preis für 40 Arbeitsplätze nachreichen, Frist Freitag.' },
  ],
  [1, '15:20', '146', weidenfeller, 88],
  [1, '14:02', grossmann, '143', 0],
  [1, '13:37', unknown, '143', 0, { faxPages: 2 }],
  [1, '11:15', '120', '141', 0],
  [1, '10:26', '100', '120', 41],
  [1, '09:11', '143', '146', 530],
];

/** Enough of everyday for long lists, and the same at every start. */
function everyday(): Row[] {
  const numbers = [...people.map(({ extension }) => extension), weidenfeller, grossmann, unknown];
  const rows: Row[] = [];
  for (let day = 2; day < 60; day++) {
    for (let call = 0; call < 12; call++) {
      // The caller may be an outside number, while the called side is one of the sample people.
      // The factors merely spread the pairs; the remainder keeps each index within its list.
      const from = numbers[(day * 5 + call * 7) % numbers.length]!;
      const to = people[(day * 3 + call * 2) % people.length]!.extension;
      // The hours fall from 17 at call 0 to 09 at call 11, in the same direction as the list
      // above. Day 2 and call 3 give 15:59: 17 less 2 hours, and 26 plus 33 minutes.
      const time = `${String(17 - Math.floor(call * 0.75)).padStart(2, '0')}:${String((day * 13 + call * 11) % 60).padStart(2, '0')}`;
      // One call in four stays unanswered, the others last from 30 to 929 seconds. On day 2, call
      // 2 has a sum of 4 and so no talk, and call 3 gets 30 + 353 = 383 seconds.
      const talked = (day + call) % 4 === 0 ? 0 : 30 + ((day * 97 + call * 53) % 900);
      // Both sides can draw the same extension. Such a pair is left out, as nobody phones
      // themselves, so a day may have fewer than twelve calls.
      if (from !== to) rows.push([day, time, from, to, talked]);
    }
  }
  return rows;
}

/** Fills the history with what the sample company has phoned about. */
export function addSampleCalls(history: CallHistory, directory: Directory, now: number): void {
  const past = createPast(now);
  // Many rows share few numbers, so each is looked up in the directory once and the result is used
  // again.
  const parties = new Map<string, Target | undefined>();
  const find = (number: string) => {
    if (!parties.has(number)) parties.set(number, directory.find(number));
    return parties.get(number);
  };
  // The oldest first, as it was: later calls have higher ids.
  for (const [daysAgo, time, from, to, talked, more = {}] of [...lately, ...everyday()].reverse()) {
    const [source, target] = [find(from), find(to)];
    // A row whose number nobody has stops the filling with an error that names both numbers,
    // instead of leaving an entry without a party.
    if (!source || !target) throw new Error(`Nobody has the number ${from} or ${to}`);
    const startTime = past(daysAgo, time);
    const ringing = 9000;
    // Rows without answeredBy match no first name. The active ids then stay undefined and
    // describeParty is not told who took the call.
    const answered = people.find(({ first }) => first === more.answeredBy);
    // Times are in milliseconds. With 194 seconds of talk the call opens 9 seconds after its start
    // and ends after 203; without talk openTime is 0 and the call ends when the ringing does.
    const call = createEntry(history.newId(), `s${history.all().length}_0`, {
      startTime,
      openTime: talked ? startTime + ringing : 0,
      endTime: startTime + ringing + talked * 1000,
      callClosedReason: talked ? 'Ended' : 'Canceled',
      source: describeParty(source, { caller: true }),
      target: describeParty(target, { active: answered && [answered.id] }),
    });
    // Comes before storing, so that the history receives the complete entry, and after
    // createEntry, because the details refer to the call's id and its called person.
    addDetails(call, more, history);
    history.put(call);
  }
}

function addDetails(call: HistoryCall, more: More, history: CallHistory): void {
  const voipCallId = call.id;
  // The first person of the first target participant stands for the called side. A voice message
  // goes to that person's voice mail and a recording to that person; 0 means there is none.
  const [calledId = 0] = call.targetParticipants?.[0]?.personIds ?? [];
  if (more.journal) {
    call.callJournal = CallJournal.of({ id: history.newId(), voipCallId, details: more.journal });
  }
  if (more.voiceMessageSeconds) {
    const durationMsec = more.voiceMessageSeconds * 1000;
    const answeringMachineId = voiceMailId({ id: calledId });
    const own = { id: history.newId(), voipCallId, mimeType: 'audio/wav' };
    call.voiceBoxMessage = VoiceBoxMessage.of({ ...own, durationMsec, answeringMachineId });
    call.answeringMachine = call.voiceboxDeleteAllowed = call.voiceboxMarkReadAllowed = true;
    // Speaking the message takes time as well: with 21 seconds of it, an unanswered call ends 30
    // seconds after its start.
    call.endTime += durationMsec;
  }
  if (more.faxPages) {
    const pages = { numPages: more.faxPages, totalPages: more.faxPages };
    const own = { id: history.newId(), voipCallId, mimeType: 'application/pdf' };
    call.faxMessage = FaxMessage.of({ ...own, ...pages, success: true, sendDate: new Date(call.startTime) });
    call.fax = call.faxMessageDeleteAllowed = call.faxMessageMarkReadAllowed = true;
    // A fax row has no seconds of talk, just like a call that nobody took. This says outright that
    // it was not missed.
    call.missed = false;
  }
  if (more.recorded) {
    const own = { id: history.newId(), voipCallId, mimeType: 'audio/wav' };
    // A recording is given the length of the talk, read from the entry, so the two cannot differ.
    const durationMsec = call.internalTalkingDurationMsec;
    call.callRecording = [CallRecording.of({ ...own, durationMsec, personId: calledId })];
    call.callRecordingDeleteAllowed = true;
  }
  if (more.callback) {
    const own = { id: history.newId(), voipCallId, date: new Date(call.startTime) };
    call.callbackRequest = CallbackRequest.of({ ...own, callCount: 2 });
    call.callbackRequestCloseAllowed = call.callbackRequestChangeAssignedToAllowed = true;
  }
}
