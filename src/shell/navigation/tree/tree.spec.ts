import { expect, it } from 'vitest';
import type { UserRight } from '#api/messages/roles';
import { flattenEntries } from '#ui/frame/contract/navigation';
import { type Conditions, offeredEntries } from './planned-entry';
import { plannedTree } from './planned-tree';

interface Case extends Partial<Conditions> {
  readonly rights?: readonly UserRight[];
  readonly features?: readonly string[];
  /** All, unless said otherwise. */
  readonly missing?: readonly string[];
}

function idsFor({ rights = [], features = [], missing = [], ...more }: Case): string[] {
  const conditions: Conditions = {
    hasRight: (right) => rights.includes(right),
    isEnabled: (feature) => features.includes(typeof feature === 'string' ? feature : feature.name),
    hasMinApiVersion: () => false,
    getAppType: (name) => (missing.includes(name) ? undefined : { name, load: async () => Object }),
    hasChatUser: false,
    hasCallDevice: false,
    desktop: false,
    hasDashboard: false,
    hasLocalAddressbooks: false,
    embedded: false,
    development: false,
    experimental: false,
    ownServer: false,
    whatsNew: { newFeatures: ['ChatVotes'], olderFeatures: [] },
    showPresenceWindow: () => {},
    startTour: () => {},
    reportError: () => {},
    ...more,
  };
  return flattenEntries(offeredEntries(conditions, plannedTree)).map(({ entry }) => entry.id);
}

const help = ['navigation.help', 'app.welcome', 'app.documentation', 'app.errorReport', 'app.whats-new'];
const always = ['app.unifiedSettings', ...help, 'app.tour'];
const allOfMasterData: readonly UserRight[] = ['AccessBaseData', 'AccessTenantPage', 'AccessRolePage'];

it.each<[string, Case, readonly string[]]>([
  ['settings and help for everybody', {}, always],
  ['no master data by the right to one of its pages alone', { rights: ['AccessCompanyPage'] }, always],
  ['no empty group', { rights: ['AccessBaseData'] }, always],
  [
    'users and rights only where they are switched on',
    { rights: [...allOfMasterData, 'AccessCompanyPage'] },
    ['navigation.masterdata', 'app.contact.list', ...always],
  ],
  [
    'a group within a group',
    { rights: allOfMasterData, features: ['masterDataExtended'] },
    [
      'navigation.masterdata',
      'navigation.masterdata.userSettings',
      'app.tenant.list',
      'app.role.list',
      ...always,
    ],
  ],
  [
    'colleagues for those who can reach them, on a desktop in a window of their own too',
    { rights: ['AccessVoipFrontend'], hasCallDevice: true, desktop: true },
    ['app.standalonePresenceComponent', 'app.standalonePresenceComponent.window', ...always],
  ],
  [
    'a new chat for those who can write',
    { rights: ['XmppSend'], hasChatUser: true },
    ['app.startNewChat', ...always],
  ],
  [
    'the changes where the server knows them',
    { features: ['ChangeLogApp'] },
    always.toSpliced(5, 0, 'app.changeLogEntry'),
  ],
  ['no tour inside another page', { embedded: true }, ['app.unifiedSettings', ...help.slice(0, -1)]],
  [
    'no news when there are none',
    { whatsNew: { newFeatures: [], olderFeatures: [] } },
    always.filter((id) => id !== 'app.whats-new'),
  ],
  [
    'the privacy policy where the stores ask for it',
    { privacyPolicyUrl: 'https://example.org' },
    [...always, 'link.privacyPolicyUrl'],
  ],
  [
    'nothing that does not exist yet',
    { missing: ['UnifiedSettingsApp', 'WelcomeScreen', 'Docu', 'WhatsNew'] },
    ['navigation.help', 'app.errorReport', 'app.tour'],
  ],
])('offers %s', (_, conditions, ids) => {
  expect(idsFor(conditions)).toEqual(ids);
});
