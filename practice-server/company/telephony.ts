/*
 * Fills the store with the telephony of one company: dialplans with their route, sounds, shared
 * devices and sent faxes. The exported function runs the steps one after the other and passes the
 * store down, while a closure makes the audio files that the sounds need. The records refer to
 * each other by fixed numbers, such as dialplan 961, sound 982 or device 992, so a number changed
 * in one place has to be changed wherever it is used. Dates are derived from the `now` that is
 * passed in.
 */
import { TimedDialplan } from '#api/messages/callbacks';
import { CustomSoundFieldDefinition, CustomStringFieldDefinition } from '#api/messages/custom-fields';
import {
  ConferenceRoom,
  ConferenceRoomProfile,
  Fax,
  ScriptDevice,
  ScriptDeviceNamedSoundfile,
  SipClient,
} from '#api/messages/devices';
import { Dialplan, DialplanEntry } from '#api/messages/numbers';
import { OutgoingFaxMessage } from '#api/messages/outgoing-faxes';
import { OutgoingRoute } from '#api/messages/routes';
import {
  CallPositionAnnouncement,
  CallPositionGroup,
  PositionAnnouncementSoundFile,
  PositionAnnouncementSoundFileMimeDoc,
  SoundFile,
  SoundFileMimeDoc,
  TimedSoundFile,
} from '#api/messages/sound-files';
import { PersonalIvrConfiguration, ScriptTemplate } from '#api/messages/voice-menus';
import type { EntityStore } from '../entities/store';
import { createSpeech } from '../files/samples';
import type { FileStore } from '../files/store';
import { addDeskPhones } from './desk-phones';
import { addFile } from './documents';
import { companyId, locationId, tenantId, voipDomainId } from './ids';

/**
 * Spread into the records that carry both tenant and company; others get `companyId` alone.
 */
const owner = { tenantId, companyId };

/** What an administrator of the telephony looks after, beside the lines and devices of the people. */
export function addTelephony(store: EntityStore, files: FileStore, now: number): void {
  addDialplans(store);
  // The result of `addFile` serves as the `mimeDocumentId` of a sound. Thanks to this closure,
  // `addSounds` needs neither the file store nor the MIME type.
  const record = (name: string, msecs: number) =>
    addFile(
      store,
      files,
      { name: `${name}.wav`, mimeType: 'audio/wav', content: createSpeech(msecs) },
      new Date(now),
    );
  addSounds(store, record, new Date(now));
  addSharedDevices(store);
  addDeskPhones(store, new Date(now));
  addFaxes(store, now);
}

function addDialplans(store: EntityStore): void {
  store.put(
    'Dialplan',
    Dialplan.of({ id: 961, companyId, name: 'Werktags', description: 'Über den günstigen Anbieter' }),
  );
  store.put(
    'Dialplan',
    Dialplan.of({ id: 962, companyId, name: 'Nachts und am Wochenende', quickAssign: true }),
  );
  // The entries belong to a plan through `dialplanId` and name route 971, which is stored only
  // after them. One entry can list several destinations separated by line breaks, as the emergency
  // numbers do, and that entry names no route. In the last one, `matches` and `replace` form a
  // regular expression and its replacement: +4922112345 becomes 022112345.
  const entries = [
    {
      dialplanId: 961,
      plaintextDestinations: '+49*',
      finished: true,
      routeViaId: 971,
      description: 'Inland',
    },
    { dialplanId: 961, plaintextDestinations: '+*', longest: true, routeViaId: 971, description: 'Ausland' },
    { dialplanId: 961, plaintextDestinations: '110\n112', finished: true, description: 'Notruf' },
    {
      dialplanId: 962,
      plaintextDestinations: '+*',
      matches: '^\\+49(\\d+)',
      replace: '0$1',
      routeViaId: 971,
    },
  ];
  for (const entry of entries) store.put('DialplanEntry', DialplanEntry.of(entry));
  // Links dialplan 961 with Saturday and Sunday switched off; the other day types keep their
  // defaults. Plan 962 is not linked here.
  store.put(
    'Route',
    OutgoingRoute.of({
      id: 971,
      companyId,
      name: 'Rheintel',
      dialPrefix: '0',
      external: true,
      defaultRoute: true,
      recordHistory: true,
      voipDomainId,
      timedDialplans: [TimedDialplan.of({ dialplanId: 961, dayTypeSa: false, dayTypeSu: false })],
    }),
  );
}

function addSounds(store: EntityStore, record: (name: string, msecs: number) => number, date: Date): void {
  const sounds: readonly Partial<SoundFile>[] = [
    { name: 'Willkommen', description: 'Begrüßt alle Anrufer der Störungsannahme.' },
    { name: 'Wartemusik', defaultOnHold: true },
    { name: 'Außerhalb der Geschäftszeiten', defaultAnsweringMachine: 'de' },
  ];
  // The position decides the ids and the length: the first sound gets id 981, document 1 and 4000
  // ms, the third gets 983, document 3 and 8000 ms. New sounds belong at the end, because 981 and
  // 982 are used elsewhere as the greeting and the music on hold.
  for (const [i, sound] of sounds.entries()) {
    // `name` is optional in a `Partial`, hence the fallback, though the three sounds above all
    // have one.
    const mimeDocuments = [
      SoundFileMimeDoc.of({ id: i + 1, mimeDocumentId: record(sound.name ?? '', 4000 + i * 2000) }),
    ];
    store.put(
      'SoundFile',
      SoundFile.of({ ...owner, ...sound, id: 981 + i, mimeDocuments, lastModifiedAt: date }),
    );
  }
  // Switching off Monday to Friday leaves the weekend, at its defaults, for this variant of the
  // greeting 981.
  store.put(
    'TimedSoundFile',
    TimedSoundFile.of({
      soundFileId: 981,
      name: 'Am Wochenende',
      dayTypeMo: false,
      dayTypeTu: false,
      dayTypeWe: false,
      dayTypeTh: false,
      dayTypeFr: false,
    }),
  );
  store.put(
    'CallPositionAnnouncement',
    CallPositionAnnouncement.of({ ...owner, id: 985, name: 'Platz in der Schlange' }),
  );
  // Places 3 and 4 get no recording of their own. The document id can be 1 each time, since every
  // announcement has its own list with a single document.
  for (const fromPos of [1, 2, 5]) {
    const mimeDocumentId = record(`Platz ${fromPos}`, 2500);
    const mimeDocuments = [PositionAnnouncementSoundFileMimeDoc.of({ id: 1, mimeDocumentId })];
    store.put(
      'PositionAnnouncementSoundFile',
      PositionAnnouncementSoundFile.of({
        callPositionAnnouncementId: 985,
        fromPos,
        mimeDocuments,
        lastModifiedAt: date,
      }),
    );
  }
  store.put(
    'CallPositionGroup',
    CallPositionGroup.of({
      id: 986,
      companyId,
      name: 'Störungsannahme',
      announcementId: 985,
      countRinging: true,
    }),
  );
  // 982 is the second of the sounds above, the music on hold.
  store.put(
    'ConferenceRoomProfile',
    ConferenceRoomProfile.of({
      ...owner,
      id: 987,
      name: 'Besprechungen',
      userInterfaceLanguage: 'de',
      waitMusicSoundFileId: 982,
    }),
  );
}

function addSharedDevices(store: EntityStore): void {
  store.put(
    'PersonalIvrConfiguration',
    PersonalIvrConfiguration.of({ ...owner, id: 989, name: 'Menü der Zentrale' }),
  );
  // The names `digits` and `question` are the keys under which the script device 994 below gives
  // its values, so both places have to change together.
  store.put(
    'ScriptTemplate',
    ScriptTemplate.of({
      id: 988,
      companyId,
      name: 'Lieferauskunft',
      description: 'Fragt nach der Nummer der Lieferung.',
      customStringFields: [
        CustomStringFieldDefinition.of({
          name: 'digits',
          displayName: 'Stellen der Nummer',
          grouping: 'Abfrage',
          required: true,
        }),
      ],
      customSoundfileFields: [
        CustomSoundFieldDefinition.of({
          name: 'question',
          displayName: 'Frage',
          grouping: 'Abfrage',
          required: true,
        }),
      ],
    }),
  );
  // The devices differ in type but are stored under the one kind `Device`. Room 991 refers to
  // profile 987, and device 994 to template 988 and sound 981. The SIP client's interval of
  // 300,000 ms is five minutes.
  const devices = [
    ConferenceRoom.of({
      id: 991,
      name: 'Konferenzraum Rhein',
      group: true,
      pin: '4711',
      language: 'de',
      conferenceRoomProfileId: 987,
    }),
    Fax.of({
      id: 992,
      name: 'Fax der Buchhaltung',
      group: true,
      headerLine: 'Orvane GmbH',
      email: 'fax@orvane.example',
    }),
    SipClient.of({
      id: 993,
      name: 'Anschluss bei Rheintel',
      account: '492214710',
      domain: 'sip.rheintel.example',
      registerIntervalMsec: 300_000,
    }),
    ScriptDevice.of({
      id: 994,
      name: 'Auskunft zu Lieferungen',
      scriptTemplateId: 988,
      customStringFields: new Map([['digits', '8']]),
      customSoundfileFields: [ScriptDeviceNamedSoundfile.of({ name: 'question', soundfileId: 981 })],
      nameResolution: true,
    }),
  ];
  // `Object.assign` changes the device itself and returns it, so it stays an instance of its own
  // message class.
  for (const device of devices) store.put('Device', Object.assign(device, { locationId }));
}

function addFaxes(store: EntityStore, now: number): void {
  // 190 minutes, for example, are 11,400,000 ms before `now`.
  const minutesAgo = (minutes: number) => new Date(now - minutes * 60_000);
  // One fax for each outcome: sent two minutes after its date, given up after three tries with an
  // error and no `sentOn`, and still being sent, thus not yet `processed`.
  const faxes: readonly Partial<OutgoingFaxMessage>[] = [
    {
      targetNumber: '+49 231 5501099',
      date: minutesAgo(190),
      sentOn: minutesAgo(188),
      processed: true,
      trycount: 1,
    },
    {
      targetNumber: '+49 40 5550177',
      date: minutesAgo(95),
      processed: true,
      error: true,
      errorMsg: 'Besetzt',
      trycount: 3,
    },
    { targetNumber: '+49 69 5550188', date: minutesAgo(2), sending: true, trycount: 1 },
  ];
  // The ids run from 1021 to 1023. The fixed fields come after the spread and would win over the
  // same fields in the list; 992 is the fax device stored by `addSharedDevices`.
  for (const [i, fax] of faxes.entries())
    store.put(
      'OutgoingFaxMessage',
      OutgoingFaxMessage.of({ ...fax, id: 1021 + i, companyId, personId: 103, faxId: 992 }),
    );
}
