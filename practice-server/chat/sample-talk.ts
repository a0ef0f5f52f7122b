/** Rooms by the first names of those who are in them; the first one has opened it. */
export const rooms = {
  'Projekt Nordlicht': {
    description: 'Umstellung der Telefonanlage bei Großmann & Söhne',
    members: ['Jonas', 'Anna', 'Lena', 'David', 'Clara', 'Miriam'],
  },
  Vertriebsinnendienst: {
    description: 'Angebote, Preise und wer gerade Luft hat',
    members: ['Anna', 'Jonas', 'David', 'Paul', 'Sofia'],
  },
  Kundendienst: {
    description: 'Störungen und Übergaben',
    members: ['Clara', 'Miriam', 'Emil', 'Lena', 'Nele'],
  },
  'International desk': {
    description: 'Customers abroad, in English please',
    members: ['David', 'Emil', 'Anna', 'Clara', 'Lena'],
    // One can call those in it: only rooms with a number for an address have one to dial.
    jId: '4711-1@rooms.orvane.example',
    voiceConference: 'true',
  },
} as const;

/**
 * What a line carries besides its text. Both records run from the thing chosen to the first names
 * of those who chose it, so { '👍': ['Lena', 'Jonas'] } is one reaction by two people. An empty
 * list is allowed and keeps a poll option that nobody has picked, as the third one in the poll
 * below. Options are object keys: each wording can occur once in a poll, and they keep the order
 * in which they are written, except that keys made up only of digits, such as '15', would move to
 * the front.
 */
export interface Extra {
  /** Who reacted with what. */
  readonly reactions?: Readonly<Record<string, readonly string[]>>;
  /**
   * Just the name with its ending, not a path or any content. The line that has one still needs
   * its text, which here introduces the document.
   */
  readonly file?: string;
  /** The options of a poll, each with those who chose it. */
  readonly poll?: Readonly<Record<string, readonly string[]>>;
}

/**
 * A tuple, so position decides the meaning; the labels only help in the editor. Four strings
 * follow each other, and the compiler won't notice if from and to are swapped or a name is
 * misspelled. The receiver is either a key of rooms, spelled exactly as there, or the first name
 * of one person. Days count backwards: 0 is the current day and 6 the earliest used below. The
 * time is that of the day, with two digits for the hour, so [1, '09:03', …] means three minutes
 * past nine on the day before.
 */
export type Line = readonly [
  daysAgo: number,
  time: string,
  from: string,
  to: string,
  text: string,
  extra?: Extra,
];

export const talk: readonly Line[] = [
  [
    6,
    '09:10',
    'Clara',
    'Kundendienst',
    'Guten Morgen! Diese Woche übernimmt Emil die Frühschicht, danke dafür.',
  ],
  [6, '09:14', 'Emil', 'Kundendienst', 'Gern. Ab 7 Uhr bin ich unter der 153 zu erreichen.'],
  [
    6,
    '10:02',
    'David',
    'International desk',
    'Morning all. The customer in Rotterdam would like to test call forwarding this week. Who can join on Thursday?',
  ],
  [6, '10:09', 'Emil', 'International desk', 'I can, any time after 10.'],
  [
    6,
    '10:11',
    'Clara',
    'International desk',
    'Thursday works for me too.',
    { reactions: { '🎉': ['David'] } },
  ],
  [
    5,
    '08:55',
    'Jonas',
    'Projekt Nordlicht',
    'Der Auftakt mit Großmann & Söhne ist am Montag um 10 Uhr. Ich habe alle eingeladen.',
  ],
  [
    5,
    '09:20',
    'Lena',
    'Projekt Nordlicht',
    'Ich bringe die Liste der Durchwahlen mit. Es sind 40 Arbeitsplätze, davon 12 im Lager.',
  ],
  [5, '13:31', 'Paul', 'Vertriebsinnendienst', 'Hat jemand die aktuelle Preisliste für Headsets?'],
  [
    5,
    '13:34',
    'Anna',
    'Vertriebsinnendienst',
    'Liegt im gemeinsamen Ordner, Stand 1. des Monats.',
    { reactions: { '🙏': ['Paul'] } },
  ],
  [
    4,
    '11:05',
    'Anna',
    'David',
    'Hi David, could you have a look at my offer for Rotterdam before it goes out?',
  ],
  [4, '11:21', 'David', 'Anna', 'Sure. Looks good, only the delivery date is missing.'],
  [4, '11:22', 'Anna', 'David', 'Added, thank you!', { reactions: { '👍': ['David'] } }],
  [
    4,
    '15:40',
    'Emil',
    'International desk',
    'Notes from the test: forwarding works, the announcement is too quiet. See https://example.com/rotterdam',
  ],
  [
    3,
    '10:15',
    'Lena',
    'Projekt Nordlicht',
    'Wann stellen wir um?',
    {
      poll: {
        Freitagabend: ['Anna', 'Jonas', 'Miriam'],
        Samstagvormittag: ['David'],
        'In der Woche darauf': [],
      },
    },
  ],
  [
    3,
    '10:40',
    'Clara',
    'Projekt Nordlicht',
    'Freitagabend wäre mir auch lieber, dann ist im Kundendienst wenig los.',
  ],
  [3, '14:20', 'Emil', 'Lena', 'Das Headset an Platz 12 meldet sich nicht. Kannst du bitte nachsehen?'],
  [3, '14:52', 'Lena', 'Emil', 'War nur der Treiber. Jetzt meldet es sich mit `usb 3-2: ready`.'],
  [3, '14:53', 'Emil', 'Lena', 'Super, danke!', { reactions: { '😄': ['Lena'] } }],
  [2, '09:05', 'Jonas', 'Projekt Nordlicht', '/todo Rufnummernmitnahme beantragen'],
  [
    2,
    '11:48',
    'Miriam',
    'Kundendienst',
    'Bei Großmann klingelt nur jedes zweite Telefon. Ich habe ein Ticket angelegt.',
  ],
  [2, '12:10', 'Clara', 'Kundendienst', 'Danke, ich rufe dort an.'],
  [2, '16:30', 'David', 'Jonas', 'Quick question: do we have a discount for more than 30 seats?'],
  [2, '16:34', 'Jonas', 'David', 'Yes, eight percent. Tell them it holds until the end of the month.'],
  [
    1,
    '08:58',
    'Anna',
    'Jonas',
    'Guten Morgen! Großmann möchte heute noch einmal über die Laufzeit sprechen.',
  ],
  [1, '09:03', 'Jonas', 'Anna', '36 Monate sind in Ordnung, wenn sie die Wartung dazunehmen.'],
  [
    1,
    '14:10',
    'Anna',
    'Jonas',
    'Machen sie. Ich schicke den Vertrag los.',
    { reactions: { '🎉': ['Jonas'] } },
  ],
  [1, '15:02', 'Nele', 'Kundendienst', 'Der Techniker ist da und wartet am Empfang.'],
  [0, '08:31', 'Sofia', 'Vertriebsinnendienst', 'Ich bin bis 12. Januar im Urlaub, Paul vertritt mich.'],
  [
    0,
    '09:21',
    'Jonas',
    'Lena',
    'Guten Morgen! Großmann & Söhne haben den Vertrag unterschrieben zurückgeschickt. Die Rufnummernmitnahme ist für den 15. beantragt.',
  ],
  [
    0,
    '09:21',
    'Jonas',
    'Lena',
    'Kannst du die Ansage für die Störungsannahme noch einmal anhören?',
    { reactions: { '👍': ['Lena', 'Jonas'] } },
  ],
  [
    0,
    '10:32',
    'Lena',
    'Jonas',
    'Gehört, passt. Nur „Warteschleifenansage“ spricht sie sehr schnell. Ich frage @clara@orvane.example, ob sie es neu aufnimmt.',
  ],
  [
    0,
    '10:50',
    'David',
    'International desk',
    'Rotterdam has signed! Thank you all for your help.',
    { reactions: { '🎉': ['Anna', 'Emil', 'Clara'] } },
  ],
  [0, '10:52', 'Anna', 'Projekt Nordlicht', 'Der Vertrag ist da, wir können planen.'],
  [0, '10:55', 'Clara', 'Projekt Nordlicht', 'Dann nehme ich heute Nachmittag die neue Ansage auf.'],
  [0, '11:02', 'Miriam', 'Projekt Nordlicht', 'Ich gebe im Kundendienst Bescheid.'],
  [
    0,
    '11:09',
    'David',
    'Projekt Nordlicht',
    'Brauchen wir für das Lager eigene Klingeltöne? Dort ist es recht laut.',
  ],
  [0, '11:12', 'Jonas', 'Projekt Nordlicht', 'Gute Frage, das klären wir um 14:30 in der Wochenabstimmung.'],
  [
    0,
    '11:14',
    'David',
    'Anna',
    'Do you have five minutes before lunch? I would like to go through the next steps for Rotterdam.',
  ],
  [
    0,
    '11:17',
    'Jonas',
    'Lena',
    'Perfekt. Hier ist der Ablaufplan für die Umstellung:',
    { file: 'Umstellung_Telefonanlage_Großmann.pdf' },
  ],
  [0, '11:17', 'Jonas', 'Lena', 'Wollen wir um 14 Uhr kurz telefonieren?'],
  [0, '11:20', 'Jonas', 'Anna', 'Rufst du bei Großmann an, oder soll ich?'],
];
