import { RightsGroup, type RoleDetails, UserRight, UserRightIncludes } from '#api/messages/roles';

const scopes = ['All', 'Tenant', 'Company', 'Group', 'Own'] as const;

/** What can be allowed, by the names of the rights around the scope; a name without scopes is a plain yes or no. */
const subjects: readonly (readonly [category: string, label: string, before: string, after?: string])[] = [
  ['Stammdaten', 'Stammdaten öffnen', 'AccessBaseData'],
  ['Stammdaten', 'Kontakte öffnen', 'AccessCompanyPage'],
  ['Stammdaten', 'Adressbücher öffnen', 'AccessAddressBookPage'],
  ['Stammdaten', 'Kontakte in der eigenen Firma ändern', 'WriteOwnCompany'],
  ['Benutzer und Rollen', 'Benutzer öffnen', 'AccessUserPage'],
  ['Benutzer und Rollen', 'Benutzer anlegen', 'CreateUsers'],
  ['Benutzer und Rollen', 'Benutzer ändern', 'Write', 'Users'],
  ['Benutzer und Rollen', 'Rollen öffnen', 'AccessRolePage'],
  ['Benutzer und Rollen', 'Postfächer verwalten', 'Admin', 'MailUsers'],
  ['Telefonie', 'Telefonieren', 'AccessVoipFrontend'],
  ['Telefonie', 'Im Browser telefonieren', 'WebRTC'],
  ['Telefonie', 'Videoanrufe', 'VideoCalls'],
  ['Telefonie', 'Geräte sehen', 'Read', 'VoipDevices'],
  ['Telefonie', 'Anrufe sehen', 'Read', 'VoipCalls'],
  ['Telefonie', 'Erreichbarkeit anderer einstellen', 'Admin', 'PresenceSettings'],
  ['Chat', 'Chatten', 'XmppSend'],
  ['Chat', 'Räume anlegen', 'CreateChatRooms'],
];

const known = (name: string): UserRight | undefined => (name in UserRight ? (name as UserRight) : undefined);

/** What the form of a role needs to know about rights. */
export function describeRights(): Partial<RoleDetails> {
  const labelByUserRight = new Map<string, string>();
  const rightsGroups = subjects.map(([category, label, before, after]) => {
    const group = RightsGroup.of({ category, label, name: before + (after ?? '') });
    if (after === undefined) {
      group.right = known(before);
      labelByUserRight.set(before, label);
    }
    for (const scope of after === undefined ? [] : scopes) {
      const right = known(`${before}${scope}${after}`) ?? known(`${before}Own${scope}${after}`);
      if (!right) continue;
      group[`${scope.toLowerCase() as Lowercase<typeof scope>}Right`] = right;
      labelByUserRight.set(right, `${label} (${scope})`);
    }
    return group;
  });
  const includes = [
    UserRightIncludes.of({ userRight: 'CreateUsers', included: ['AccessUserPage', 'AccessBaseData'] }),
  ];
  return { rightsGroups, labelByUserRight, includes };
}
