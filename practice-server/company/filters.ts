import { ContactRequest } from '#api/messages/contact-requests';
import type { Company, Contact, Person } from '#api/messages/contacts';
import type { Content, EntityId } from '#api/messages/envelope';
import { type Location, LocationRequest, type Team, TeamRequest } from '#api/messages/organisation';
import { UserRequest } from '#api/messages/user-administration';
import type { User } from '#api/messages/users';
import type { Entity, EntityStore } from '../entities/store';
import type { Asker } from '../queries/exchange';

type Ids = readonly (EntityId | undefined)[] | undefined;

/** A filter that names nothing lets everything through. */
const names = (wanted: Ids, ...ids: readonly (EntityId | undefined)[]) =>
  !wanted?.length || ids.some((id) => wanted.includes(id));
export const is = <T>(wanted: T | undefined, value: T) => wanted === undefined || wanted === value;
const isIn = (wanted: EntityId | undefined, ids: Ids) => !wanted || !!ids?.includes(wanted);

export function matchesContact(entity: Entity, request: Content): boolean {
  if (!(request instanceof ContactRequest)) return true;
  const contact = entity as Contact;
  const isPerson = contact.getClassName() === 'Person';
  const { companyId, employee, personAddress, usersIds } = contact as Person;
  const types = {
    Users: !!usersIds?.length,
    Employees: employee,
    HasUser: true,
    NotInAddressbook: !contact.addressBookId,
  } as Readonly<Record<string, boolean>>;
  const type = isPerson ? request.personListType : request.companyListType;
  return (
    (!request.mode || request.mode === 'Both' || request.mode === contact.getClassName()) &&
    names(request.personIds, contact.id) &&
    names(request.companyIds, isPerson ? companyId : contact.id) &&
    !(isPerson ? request.excludePersonIds : request.excludeCompanyIds)?.includes(contact.id) &&
    isIn(request.superordinateCompanyId, (contact as Company).superordinateCompaniesIds) &&
    names(request.salesReferenceIds, contact.salesReferenceId) &&
    (!request.addressBookId || contact.addressBookId === request.addressBookId) &&
    (!request.tenantId || contact.tenantId === request.tenantId) &&
    (!request.employee || employee) &&
    (!request.hasChatUser || !!personAddress?.chatId) &&
    (types[type ?? ''] ?? true)
  );
}

export function matchesUser(entity: Entity, request: Content, _: EntityStore, { login }: Asker): boolean {
  if (!(request instanceof UserRequest)) return true;
  if (request.filterForOwnUser) return entity.id === login?.account.user.userId;
  const user = entity as User;
  return (
    is(request.approved, user.approved) &&
    is(request.banned, user.banned) &&
    is(request.test, user.test) &&
    is(request.unpersonalized, user.unpersonalizedAccount) &&
    is(request.groupAffiliation, !!user.groupsIds?.length) &&
    is(request.mfaActive, user.requireMultiFactorAuthentication) &&
    names(request.companyIds, user.companyId) &&
    names(request.roleIds, ...(user.rolesIds ?? [])) &&
    names(request.groupIds, ...(user.groupsIds ?? []))
  );
}

export function matchesTeam(entity: Entity, request: Content): boolean {
  if (!(request instanceof TeamRequest)) return true;
  const { companyId, personsIds, voipTeam } = entity as Team;
  return (
    is(request.voipTeam, voipTeam) &&
    (!request.companyId || request.companyId === companyId) &&
    isIn(request.personId, personsIds)
  );
}

export function matchesLocation(entity: Entity, request: Content): boolean {
  if (!(request instanceof LocationRequest)) return true;
  const { closed, companyId } = entity as Location;
  return (!request.companyId || request.companyId === companyId) && !(request.hideClosed && closed);
}
