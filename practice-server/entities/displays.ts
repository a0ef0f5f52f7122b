import { EntityDisplay } from '#api/messages/data-access';
import type { EntityId } from '#api/messages/envelope';
import type { Entity, EntityStore } from './store';
import { readValue } from './values';

/** Which kind a field refers to, by the end of its name: `devicesIds`, `answeringMachineId`, `waitSoundFileId`. */
const kinds: Readonly<Record<string, string>> = {
  company: 'Contact',
  person: 'Contact',
  owner: 'Contact',
  superior: 'Contact',
  tenant: 'Tenant',
  user: 'User',
  group: 'Group',
  userDetached: 'User',
  groupDetached: 'Group',
  createdBy: 'User',
  lastModifiedBy: 'User',
  lastModifiedByUser: 'User',
  salesReference: 'Contact',
  division: 'Division',
  category: 'Category',
  mimeDocument: 'MimeDocument',
  categorie: 'Category',
  billingType: 'BillingType',
  parentCollection: 'HolidayCollection',
  bank: 'Bank',
  role: 'Role',
  team: 'Team',
  location: 'Location',
  templateDevice: 'AutoconfigDevice',
  autoconfigDevice: 'AutoconfigDevice',
  device: 'Device',
  sipPhone: 'Device',
  answeringMachine: 'Device',
  fax: 'Device',
  account: 'Device',
  route: 'Route',
  routeVia: 'Route',
  addressBook: 'AddressBook',
  voipDomain: 'VoipDomain',
  dialplan: 'Dialplan',
  soundFile: 'SoundFile',
  list: 'NumberList',
  parent: 'NumberList',
  domain: 'VoipDomain',
  callPositionGroup: 'CallPositionGroup',
  announcement: 'CallPositionAnnouncement',
  profile: 'ConferenceRoomProfile',
  holidayCollection: 'HolidayCollection',
  tariff: 'Tariff',
  personalIvrConfiguration: 'PersonalIvrConfiguration',
  personalIvrConfigurationSoundFile: 'PersonalIvrConfigurationSoundFile',
  numberblock: 'NumberBlock',
  template: 'ScriptTemplate',
};

/** Nothing for a field that refers to no other entity. */
export function kindIn(field: string): string | undefined {
  const [, subject] = field.match(/^(.*?)s?Ids?$/) ?? [];
  return subject === undefined ? undefined : kindOf(subject);
}

const kindOf = (subject: string) =>
  kinds[subject] ??
  Object.entries(kinds).find(([end]) => subject.toLowerCase().endsWith(end.toLowerCase()))?.[1] ??
  '';

export function displayOf(entity: Entity, language = 'de'): EntityDisplay {
  const read = (path: string) => (readValue(entity, path) as string | undefined) ?? '';
  const person = `${read('firstName')} ${read('lastName')}`.trim();
  const { name_i18n: names } = entity as { name_i18n?: ReadonlyMap<string, string> };
  const name =
    read('name') ||
    names?.get(language) ||
    [...(names?.values() ?? [])].find((text) => text) ||
    read('loginName');
  const fullDisplay = person || name || `${entity.getClassName()} ${entity.id}`;
  return EntityDisplay.of({
    id: entity.id,
    type: entity.getClassName(),
    fullDisplay,
    shortDisplay: read('shortName') || fullDisplay,
    mimeType: entity.getClassName() === 'SoundFile' ? 'audio/wav' : undefined,
  });
}

/** By what people and companies are sorted, and found as well. */
export function searchnameOf(contact: Entity): string {
  const names = ['lastName', 'firstName', 'name'].map((field) => readValue(contact, field));
  return names.filter(Boolean).join(' ');
}

/** What the path of another entity's name stands for in an order, such as `company.name`; or the entity's own name. */
export function namedValue(entity: unknown, path: string, store: EntityStore): unknown {
  const [subject = '', ...rest] = path.split('.');
  const own = readValue(entity as Entity, path);
  if (own !== undefined || !rest.length) return own ?? displayOf(entity as Entity).fullDisplay;
  const other = store.get(kindOf(subject), readValue(entity as Entity, `${subject}Id`) as EntityId);
  return other && namedValue(other, rest.join('.'), store);
}

/** How everything is shown that these records refer to. */
export function displaysIn(
  records: readonly object[],
  store: EntityStore,
  language?: string,
): EntityDisplay[] {
  const found = new Set<Entity>();
  const visit = (value: unknown): void => {
    if (typeof value !== 'object' || value === null) return;
    for (const [name, content] of Object.entries(value)) {
      const kind = kindIn(name);
      if (kind === undefined) visit(content);
      else for (const id of [content].flat()) add(store.get(kind, id));
    }
  };
  const add = (entity: Entity | undefined) => entity && found.add(entity);
  visit(records);
  return [...found].map((entity) => displayIn(store, entity, language));
}

/** Users are known by the name of the person. */
export function displayIn(store: EntityStore, entity: Entity, language?: string): EntityDisplay {
  const person = 'loginName' in entity && store.get('Contact', readValue(entity, 'personId') as EntityId);
  const display = displayOf(entity, language);
  if (person) display.fullDisplay = displayOf(person).fullDisplay;
  return display;
}
