import { ChangeLogEntry, type ChangeScope } from '#api/messages/client-updates';

type Texts = readonly [title: string, description: string];
type Row = readonly [date: string, version: string, scope: ChangeScope, de: Texts, en: Texts];

const rows: readonly Row[] = [
  [
    '2026-11-30',
    '2.4.0',
    'FrontendV2',
    ['Umfragen im Chat', 'Sie können in jedem Chat eine Umfrage starten, auf Wunsch mit Ende.'],
    ['Polls in the chat', 'You can start a poll in every chat, with an end if you like.'],
  ],
  [
    '2026-10-12',
    '2.3.0',
    'FrontendV2',
    ['Dunkles Farbschema', 'Die Anwendung folgt dem Farbschema Ihres Systems oder Ihrer eigenen Wahl.'],
    ['Dark colors', 'The application follows the colors of your system, or your own choice.'],
  ],
  [
    '2026-09-01',
    '2.2.0',
    'General',
    ['Anrufe mitschreiben', 'Während eines Gesprächs entsteht auf Wunsch ein Text zum Nachlesen.'],
    ['Transcribed calls', 'If you like, a text to look things up in is written during a call.'],
  ],
  [
    '2026-07-20',
    '2.1.0',
    'iOSAndroidApp',
    [
      'Bessere Benachrichtigungen',
      'Verpasste Anrufe erscheinen auch, wenn Sie nicht gestört werden möchten.',
    ],
    ['Better notifications', 'Missed calls appear even when you do not want to be disturbed.'],
  ],
];

/** What is new in the applications, in both languages. */
export const changeLog: readonly ChangeLogEntry[] = rows.map(([date, frontendVersion, scope, de, en]) =>
  ChangeLogEntry.of({
    id: `change-${frontendVersion}`,
    date: new Date(date),
    scope,
    frontendVersion,
    titles_i18n: new Map([
      ['de', de[0]],
      ['en', en[0]],
    ]),
    descriptions_i18n: new Map([
      ['de', de[1]],
      ['en', en[1]],
    ]),
  }),
);
