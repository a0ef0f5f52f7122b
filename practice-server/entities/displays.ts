import { EntityDisplay } from '../../src/api/messages/data-access';
import type { Entity, EntityStore } from './store';
import { readValue } from './values';

/** Which kind a field refers to, by the beginning of its name, as in `companyId` and `devicesIds`. */
const kinds: Readonly<Record<string, string>> = {
  company: 'Contact',
  person: 'Contact',
  owner: 'Contact',
  superior: 'Contact',
  tenant: 'Tenant',
  user: 'User',
  group: 'Group',
  role: 'Role',
  team: 'Team',
  location: 'Location',
  device: 'Device',
  route: 'Route',
  addressBook: 'AddressBook',
  voipDomain: 'VoipDomain',
  dialplan: 'Dialplan',
  soundFile: 'SoundFile',
  parent: 'NumberList',
};

export function displayOf(entity: Entity): EntityDisplay {
  const read = (path: string) => (readValue(entity, path) as string | undefined) ?? '';
  const person = `${read('firstName')} ${read('lastName')}`.trim();
  const fullDisplay = person || read('name') || read('loginName') || `${entity.getClassName()} ${entity.id}`;
  return EntityDisplay.of({
    id: entity.id,
    type: entity.getClassName(),
    fullDisplay,
    shortDisplay: read('shortName') || fullDisplay,
  });
}

/** How everything is shown that these entities refer to. */
export function displaysIn(entities: readonly Entity[], store: EntityStore): EntityDisplay[] {
  const found = new Set<Entity>();
  const visit = (value: unknown): void => {
    if (typeof value !== 'object' || value === null) return;
    for (const [name, content] of Object.entries(value)) {
      const [, kind] = name.match(/^(.*?)s?Ids?$/) ?? [];
      if (kind === undefined) visit(content);
      else for (const id of [content].flat()) add(store.get(kinds[kind] ?? '', id));
    }
  };
  const add = (entity: Entity | undefined) => entity && found.add(entity);
  visit(entities);
  return [...found].map(displayOf);
}
