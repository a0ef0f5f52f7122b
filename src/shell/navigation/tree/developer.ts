import { developerApps } from '../../apps/developer-apps';
import type { PlannedEntry } from './planned-entry';

const entriesOf = (wanted: (typeof developerApps)[number]['group']): readonly PlannedEntry[] =>
  developerApps
    .filter(({ group }) => group === wanted)
    .map(({ id, name, type, several }) => ({
      id,
      translationKey: name,
      iconCssClass: 'icon-settings',
      opens: type.name,
      singletonEntry: !several,
    }));

/** Nobody but us ever sees these. */
export const developer: readonly PlannedEntry[] = [
  {
    id: 'navigation.dev',
    translationKey: 'Development',
    when: (at) => at.development,
    entries: [
      ...entriesOf('dev'),
      {
        id: 'popup.logout',
        translationKey: 'login.logout',
        iconCssClass: 'icon-logout',
        opens: 'LogoutComponent',
        area: 'Popup',
        singletonEntry: true,
      },
    ],
  },
  {
    id: 'navigation.experimental',
    translationKey: 'Experiments',
    when: (at) => at.experimental,
    entries: entriesOf('experimental'),
  },
];
