/*
 * Turns a table of German and English labels into the list of rights that the form of a role
 * shows. A subject in the table is either one plain right or a pair of name parts, around which
 * the scopes are tried to find the rights that exist. UserRight decides what exists: the table
 * only proposes names, and a scoped name that UserRight lacks leaves its field unset.
 * describeRights builds the groups and the labels by right in the same pass, so both agree in
 * language and wording. Nothing is kept between calls.
 */
import { RightsGroup, type RoleDetails, UserRight, UserRightIncludes } from '#api/messages/roles';
import { wordsIn } from '../entities/words';

/**
 * German comes first, as the tuples are spread straight into say(de, en). Swapping the two would
 * still compile, since both are plain strings, and would show the wrong language.
 */
type Texts = readonly [de: string, en: string];

/**
 * The first entry of a row is more than a name for reading: it is put into the names of rights as
 * it stands and, in lower case, into the field names of a group, so 'Tenant' leads to
 * ReadTenantCompanys and to tenantRight. Changing its spelling loses those rights. The const
 * assertion keeps the literal types that the field names are computed from, while satisfies still
 * checks the shape of the rows.
 */
const scopes = [
  ['All', 'alle', 'all'],
  ['Tenant', 'im Mandanten', 'in the tenant'],
  ['Company', 'in der Firma', 'in the company'],
  ['Group', 'in der Gruppe', 'in the group'],
  ['Own', 'eigene', 'own'],
] as const satisfies readonly (readonly [name: string, ...label: Texts])[];

/** The names of the rights around the scope; a name without scopes is a plain yes or no. */
type Subject = readonly [...label: Texts, before: string, after?: string];

/** What can be allowed. */
const subjects: readonly (readonly [...category: Texts, subjects: readonly Subject[]])[] = [
  [
    'Stammdaten',
    'Master data',
    [
      ['Stammdaten öffnen', 'Open master data', 'AccessBaseData'],
      ['Kontakte öffnen', 'Open contacts', 'AccessCompanyPage'],
      ['Adressbücher öffnen', 'Open address books', 'AccessAddressBookPage'],
      ['Kategorien öffnen', 'Open categories', 'AccessCategoriesPage'],
      ['Sparten öffnen', 'Open divisions', 'AccessDivisionPage'],
      ['Feiertage öffnen', 'Open holidays', 'AccessHolidayCollectionPage'],
      ['Mandanten öffnen', 'Open tenants', 'AccessTenantPage'],
      ['Firmen sehen', 'See companies', 'Read', 'Companys'],
      ['Betreute Firmen sehen', 'See companies one looks after', 'ReadSalesRefCompanys'],
      ['Eigene Firmen verwalten', 'Manage own companies', 'AdminOwnCompanys'],
      ['Betreute Firmen verwalten', 'Manage companies one looks after', 'AdminSalesRefCompanys'],
      ['Firmen des Teams verwalten', 'Manage companies of the team', 'AdminSalesTeamCompanys'],
      ['Kontakte in der eigenen Firma ändern', 'Change contacts of the own company', 'WriteOwnCompany'],
      ['Adressbücher sehen', 'See address books', 'Read', 'AddressBooks'],
      ['Eigene Adressbücher verwalten', 'Manage own address books', 'AdminOwnAddressBooks'],
      ['Gemeinsame Adressbücher anlegen', 'Make shared address books', 'CreatePublicAddressBooks'],
      ['Adressbücher dieses Computers', 'Address books of this computer', 'LocalAddressbookIntegration'],
    ],
  ],
  [
    'Benutzer und Rollen',
    'Users and roles',
    [
      ['Alles verwalten', 'Manage everything', 'Administrator'],
      ['Sich anmelden', 'Log in', 'User'],
      ['Benutzer öffnen', 'Open users', 'AccessUserPage'],
      ['Benutzer sehen', 'See users', 'Read', 'Users'],
      ['Benutzer anlegen', 'Make users', 'CreateUsers'],
      ['Benutzer ändern', 'Change users', 'Write', 'Users'],
      ['Gruppen öffnen', 'Open groups', 'AccessGroupPage'],
      ['Gruppen sehen', 'See groups', 'Read', 'Groups'],
      ['Gruppen verwalten', 'Manage groups', 'Admin', 'Groups'],
      ['Teams öffnen', 'Open teams', 'AccessTeamPage'],
      ['Teams sehen', 'See teams', 'Read', 'Teams'],
      ['Rollen öffnen', 'Open roles', 'AccessRolePage'],
      ['Rollen anderer Firmen sehen', 'See roles of other companies', 'ReadOtherCompanyRoles'],
      ['Postfächer verwalten', 'Manage mailboxes', 'Admin', 'MailUsers'],
      ['Zweite Faktoren sehen', 'See second factors', 'Read', 'MfaMethods'],
      ['Eigene zweite Faktoren verwalten', 'Manage own second factors', 'AdminOwnMfaMethods'],
      ['Eigene Anmeldungen sehen', 'See own logins', 'ReadOwnAuthenticatedDevices'],
      ['Fehlerberichte senden', 'Send error reports', 'SendProblemReports'],
      ['In anderen Programmen anzeigen', 'Show in other programs', 'EmbeddedApp'],
    ],
  ],
  [
    'Telefonie',
    'Telephony',
    [
      ['Telefonieren', 'Make calls', 'AccessVoipFrontend'],
      ['Im Browser telefonieren', 'Make calls in the browser', 'WebRTC'],
      ['Videoanrufe', 'Video calls', 'VideoCalls'],
      ['Anrufe wichtiger Personen', 'Calls of important people', 'VoipVipFeatures'],
      ['Anrufe sehen', 'See calls', 'Read', 'VoipCalls'],
      ['Laufende Anrufe sehen', 'See calls in progress', 'Read', 'ActiveCalls'],
      ['Notizen zu Anrufen lesen', 'Read notes on calls', 'ReadCallJournal'],
      ['Notizen zu Anrufen verwalten', 'Manage notes on calls', 'AdminCallJournal'],
      ['Rückrufwünsche sehen', 'See callback requests', 'ReadCallbackRequests'],
      ['Rückrufe, sobald frei, sehen', 'See callbacks when free', 'Read', 'AutomaticCallbackRequest'],
      ['Eigene Profile ändern', 'Change own profiles', 'EditOwnVoipProfiles'],
      ['Erreichbarkeit anderer einstellen', 'Set who can reach others', 'Admin', 'PresenceSettings'],
      ['Faxe empfangen', 'Receive faxes', 'AccessFax2Mail'],
    ],
  ],
  [
    'Leitungen und Geräte',
    'Lines and devices',
    [
      ['Leitungen sehen', 'See lines', 'Read', 'VoipRoutes'],
      ['Umleitungen sehen', 'See redirections', 'ReadRedirectsOf', 'VoipRoutes'],
      ['Leitungen einstellen', 'Set up lines', 'AdminVoipRouteSettings'],
      ['Rufnummern unterdrücken', 'Hide numbers', 'AdminRoutePrivateIdentity'],
      ['Geräte sehen', 'See devices', 'Read', 'VoipDevices'],
      ['Parallelrufe verwalten', 'Manage parallel calls', 'AdminBridgeDevice'],
      ['Konferenzräume verwalten', 'Manage conference rooms', 'AdminConferenceDevice'],
      ['Programme verwalten', 'Manage programs', 'AdminScriptDevice'],
      ['Externe Konten verwalten', 'Manage external accounts', 'AdminSipClient'],
      ['Tischtelefone öffnen', 'Open desk phones', 'AccessVoipAutoconfigDevicePage'],
      ['Tischtelefone sehen', 'See desk phones', 'Read', 'VoipAutoconfigDevices'],
      ['Tischtelefone anlegen', 'Make desk phones', 'CreateVoipAutoconfigDevices'],
      ['Wählpläne öffnen', 'Open dial plans', 'AccessDialplanPage'],
      ['Wählpläne sehen', 'See dial plans', 'Read', 'Dialplans'],
      ['Ansagen sehen', 'See announcements', 'Read', 'VoipSoundFiles'],
      ['Ansagen von Personen sehen', 'See announcements of people', 'ReadPersonVoipSoundFiles'],
      ['Sprachmenüs sehen', 'See voice menus', 'Read', 'IvrConfigurations'],
      ['Nummernblöcke sehen', 'See number blocks', 'Read', 'NumberBlocks'],
      ['Nummernlisten sehen', 'See number lists', 'Read', 'NumberLists'],
    ],
  ],
  [
    'Callcenter',
    'Call centre',
    [
      ['Callcenter öffnen', 'Open the call centre', 'AccessVoipQueues'],
      ['Eigene Übersichten verwalten', 'Manage own dashboards', 'AdminOwnCallCenterConfig'],
      ['Sich in Teams an- und abmelden', 'Join and leave teams', 'BookIntoTeamOwn'],
      ['Nachbearbeitung beginnen', 'Start wrap-up', 'StartBusyReworking'],
      ['Nachbearbeitung verlängern', 'Extend wrap-up', 'ExtendBusyReworking'],
      ['Nachbearbeitung einmal verlängern', 'Extend wrap-up once', 'ExtendBusyReworkingOnce'],
      ['Nachbearbeitung beenden', 'End wrap-up', 'StopBusyReworking'],
    ],
  ],
  [
    'Chat',
    'Chat',
    [
      ['Chatten', 'Chat', 'XmppSend'],
      ['Räume öffnen', 'Open rooms', 'AccessChatRooms'],
      ['Räume sehen', 'See rooms', 'Read', 'ChatRooms'],
      ['Räume anlegen', 'Make rooms', 'CreateChatRooms'],
    ],
  ],
];

/**
 * Looks the name up among the keys of UserRight, so the cast holds as long as keys and values are
 * spelled alike. Callers can try a composed name and go on with undefined if there is no such
 * right.
 */
const known = (name: string): UserRight | undefined => (name in UserRight ? (name as UserRight) : undefined);

/** What the form of a role needs to know about rights. */
export function describeRights(language?: string): Partial<RoleDetails> {
  const say = wordsIn(language);
  // Filled as a side effect while the groups are built below, so it is complete only after the
  // flatMap has run. If two subjects led to the same right, the later label would replace the
  // earlier one.
  const labelByUserRight = new Map<string, string>();
  // The categories are flattened into one list in the order of the table. A group carries its
  // category as text, which is what still tells the groups of one category from those of the next.
  const rightsGroups = subjects.flatMap(([categoryDe, categoryEn, ofCategory]) =>
    ofCategory.map(([de, en, before, after]) => {
      const label = say(de, en);
      const category = say(categoryDe, categoryEn);
      // The name leaves the scope out: 'Read' and 'Companys' give ReadCompanys, whichever scopes
      // exist. For a plain right it is the right itself, such as AccessBaseData.
      const group = RightsGroup.of({ category, label, name: before + (after ?? '') });
      // Only a missing second part makes a plain right. An empty string would count as scoped,
      // with the scope at the very end of the name, so the comparison must stay with undefined and
      // not become a test for truth.
      if (after === undefined) {
        group.right = known(before);
        labelByUserRight.set(before, label);
      }
      // A plain right runs through an empty list here, as it has been dealt with above. The others
      // try the five scopes from the widest to the narrowest.
      for (const [scope, scopeDe, scopeEn] of after === undefined ? [] : scopes) {
        // Some rights have an Own before the scope. For 'Write', 'Users' and the scope Company,
        // WriteCompanyUsers is tried first and WriteOwnCompanyUsers after it; the first one known
        // wins. With the scope Own the first try is already WriteOwnUsers.
        const right = known(`${before}${scope}${after}`) ?? known(`${before}Own${scope}${after}`);
        // Not each subject has each scope. The field of a missing one stays unset, and no label is
        // stored for it.
        if (!right) continue;
        // toLowerCase returns a plain string for the compiler, so the cast is needed to make this
        // a known field: 'All' becomes allRight, 'Company' becomes companyRight.
        group[`${scope.toLowerCase() as Lowercase<typeof scope>}Right`] = right;
        // The key is the name that was really found, with the additional Own where there is one.
        // The label adds the scope in brackets, as in "See companies (in the tenant)".
        labelByUserRight.set(right, `${label} (${say(scopeDe, scopeEn)})`);
      }
      return group;
    }),
  );
  // This only describes the link for the form. rightsIn in staff.ts collects what the roles list
  // and adds none of the included rights, so a role needs them in its own list to grant them.
  const includes = [
    UserRightIncludes.of({ userRight: 'CreateUsers', included: ['AccessUserPage', 'AccessBaseData'] }),
  ];
  return { rightsGroups, labelByUserRight, includes };
}
