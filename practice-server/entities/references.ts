import { Message } from '#api/codec/message';
import type { EntityId } from '#api/messages/envelope';
import type { Entity, EntityStore } from './store';

/** Which kind a field refers to, by the end of its name: `devicesIds`, `answeringMachineId`, `waitSoundFileId`. */
const kinds: Readonly<Record<string, string>> = {
  company: 'Contact',
  companie: 'Contact',
  contact: 'Contact',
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
  campaign: 'Campaign',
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
  sipClient: 'Device',
  answeringMachine: 'Device',
  fax: 'Device',
  account: 'Device',
  route: 'Route',
  routeVia: 'Route',
  routesFromRing: 'Route',
  allowedAsPreferred: 'Route',
  addressBook: 'AddressBook',
  voipDomain: 'VoipDomain',
  dialplan: 'Dialplan',
  soundFile: 'SoundFile',
  list: 'NumberList',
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

export const kindOf = (subject: string): string =>
  kinds[subject] ??
  Object.entries(kinds).find(([end]) => subject.toLowerCase().endsWith(end.toLowerCase()))?.[1] ??
  '';

const known = new Map<string, string | undefined>();

/** Nothing for a field that refers to no other entity. */
function kindIn(field: string, holder: object): string | undefined {
  if (!known.has(field)) {
    const [, subject] = field.match(/^(.*?)s?Ids?$/) ?? [];
    known.set(field, subject === undefined ? undefined : kindOf(subject));
  }
  // What stands above another one is of the same kind.
  const isParent = /^parents?Ids?$/.test(field) && holder instanceof Message;
  return isParent ? holder.getClassName().replace('Parent', '') : known.get(field);
}

/** A field that names other entities, one or several. */
interface Reference {
  readonly holder: object;
  readonly field: string;
  readonly kind: string;
  readonly ids: readonly EntityId[];
}

/** All that an entity, a row or a list of them refers to, at whatever depth. */
export function referencesIn(value: unknown): readonly Reference[] {
  if (typeof value !== 'object' || value === null) return [];
  return Object.entries(value).flatMap(([field, content]) => {
    const kind = kindIn(field, value);
    if (kind === undefined) return referencesIn(content);
    const ids = [content].flat().filter(Boolean) as EntityId[];
    return ids.length ? [{ holder: value, field, kind, ids }] : [];
  });
}

/** What has no life of its own, by the field that names what it is a part of. */
const wholes: Readonly<Record<string, string>> = {
  ButtonConfiguration: 'autoconfigDeviceId',
  DialplanEntry: 'dialplanId',
  Holiday: 'holidayCollectionId',
  PersonalIvrConfigurationSoundFile: 'personalIvrConfigurationId',
  PositionAnnouncementSoundFile: 'callPositionAnnouncementId',
  TimedSoundFile: 'soundFileId',
  UserAppKey: 'userId',
};

export const isPart = (kind: string): boolean => kind in wholes;

/** Groups and teams go on without a member, and everything without the user who owns it or wrote it. */
const passing = /^(usersIds|personsIds|routesIds|userId|createdById|lastModifiedBy.*)$/;

interface Referrer {
  readonly kind: string;
  readonly entity: Entity;
  readonly references: readonly Reference[];
}

function referrersOf(store: EntityStore, kind: string, ids: readonly EntityId[]): readonly Referrer[] {
  const wanted = new Set(ids.map(String));
  const isMeant = (reference: Reference) =>
    reference.kind === kind && reference.ids.some((id) => wanted.has(String(id)));
  return store.kinds().flatMap((name) =>
    store.all(name).flatMap((entity) => {
      const references = referencesIn(entity).filter(isMeant);
      return references.length ? [{ kind: name, entity, references }] : [];
    }),
  );
}

/** What would no longer work without these; a part stands for its whole. */
export function dependentsOf(store: EntityStore, kind: string, ids: readonly EntityId[]): readonly Entity[] {
  const needs = referrersOf(store, kind, ids).filter(({ references }) =>
    references.some(({ field }) => !passing.test(field)),
  );
  const found = needs.flatMap(({ kind: name, entity }) => {
    const whole = wholes[name] && referencesIn(entity).find(({ field }) => field === wholes[name]);
    return whole ? (store.get(whole.kind, whole.ids[0]) ?? []) : entity;
  });
  const deleted = new Set(ids.map((id) => store.get(kind, id)));
  return [...new Set(found)].filter((entity) => !deleted.has(entity));
}

/** Nothing goes on referring to what was deleted, and its parts go with it. */
export function forgetReferences(store: EntityStore, kind: string, deleted: readonly EntityId[]): void {
  const gone = new Set(deleted.map(String));
  for (const { kind: name, entity, references } of referrersOf(store, kind, deleted)) {
    if (references.some(({ field }) => field === wholes[name])) {
      store.remove(name, entity.id ?? 0);
      continue;
    }
    const copy = entity.deepCopy();
    for (const { holder, field, ids } of referencesIn(copy).filter((one) => one.kind === kind)) {
      const left = ids.filter((id) => !gone.has(String(id)));
      const isList = Array.isArray(holder[field as keyof typeof holder]);
      Object.assign(holder, { [field]: isList ? left : (left[0] ?? 0) });
    }
    store.put(name, copy);
  }
}
