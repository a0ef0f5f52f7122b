/*
 * Carries out actions on lines, devices and desk phones that go beyond plain changes of a record.
 * Each path has a handler that checks the kind of request, changes records in the company where
 * needed and answers with a reason for each id, a blank one meaning success. Administrators alone
 * may act; asking for the types of keys is open to others as well. Records are replaced through
 * put instead of being changed in place.
 */
import {
  AutoconfigDevice,
  AutoconfigDeviceDetailsActionRequest,
  AutoconfigDeviceDetailsActionResponse,
  ButtonConfiguration,
  ButtonConfigurationActionRequest,
  ButtonConfigurationActionResponse,
  ButtonConfigurationMetaResponse,
  ButtonTypeMeta,
} from '#api/messages/autoconfig-devices';
import { Address, type Person } from '#api/messages/contacts';
import { DeviceDetailsActionRequest, DeviceDetailsActionResponse } from '#api/messages/device-administration';
import {
  type RouteActionCreateAutoConfigDevices as NewPhone,
  RouteActionRequest,
  RouteActionResponse,
  type RouteActionUpdatePersonNumbers,
} from '#api/messages/route-administration';
import { PersonRoute } from '#api/messages/routes';
import { addAccounts, keysOf, unlockedMsecs } from '../company/desk-phones';
import type { EntityStore } from '../entities/store';
import type { Server } from '../server';
import { forAdministrators, type Handler, Refusal, requireAdministrator } from './exchange';

const unknown = () => new Refusal('INVALID_QUERY', 'Nothing like this can be done here.');

/** All that was asked for worked: a blank reason for each id, under the name of the action. */
function succeeded(request: object): object {
  // Leaves out plain values such as the mode, and empty lists too. A list [3, 5] becomes a Map
  // from 3 and 5 to blank reasons under the same name.
  const lists = Object.entries(request).filter(([, ids]) => Array.isArray(ids) && ids.length);
  return Object.fromEntries(
    lists.map(([name, ids]) => [name, new Map((ids as number[]).map((id) => [id, '']))]),
  );
}

/** What the administration can do to lines, devices and faxes beside changing them. */
export function telephonyActions({ clock, company }: Server): [string, Handler][] {
  return [
    [
      '/voip/device/action',
      forAdministrators((content) => {
        if (!(content instanceof DeviceDetailsActionRequest)) throw unknown();
        // No record changes here; the answer is made from the request alone.
        return DeviceDetailsActionResponse.of({ mode: content.mode, ...succeeded(content) });
      }),
    ],
    [
      '/voip/route/action',
      forAdministrators((content) => {
        if (!(content instanceof RouteActionRequest)) throw unknown();
        return forPeople(company, content);
      }),
    ],
    [
      '/voip/autoconfigDevice/action',
      forAdministrators((content) => {
        if (!(content instanceof AutoconfigDeviceDetailsActionRequest)) throw unknown();
        const { autoconfigDeviceIds = [], buttonAction, copyButtonConfigurationsFrom: from } = content;
        for (const id of autoconfigDeviceIds) {
          // Both can come in one request; then the keys are copied first and the phone is unlocked
          // afterwards.
          if (from) copyKeys(company, from, id);
          if (buttonAction === 'Unlock') unlock(company, id, clock.now());
        }
        return AutoconfigDeviceDetailsActionResponse.of({
          failures: new Map(autoconfigDeviceIds.map((id) => [id, ''])),
        });
      }),
    ],
    [
      '/voip/buttonConfiguration/action',
      (content, { asker }) => {
        if (!(content instanceof ButtonConfigurationActionRequest)) throw unknown();
        // Must stay before the check for administrators, which is why this handler is not wrapped
        // like the others.
        if (content.action === 'Meta') return keyTypes(company, content.autoconfigDeviceId);
        requireAdministrator(asker);
        moveKey(company, content);
        return new ButtonConfigurationActionResponse();
      },
    ],
  ];
}

/** Only lines of people have somebody who can get a number or a phone. */
function forPeople(company: EntityStore, request: RouteActionRequest): RouteActionResponse {
  const { createAutoConfigDevices: phone, routeIds = [], updatePersonNumbers: numbers } = request;
  // Each line is judged by itself, so one that is refused doesn't stop the rest. Numbers and a
  // phone can be asked for together.
  const outcome = (id: number | undefined) => {
    const line = company.get('Route', id);
    if (!(line instanceof PersonRoute)) return 'generic.error.invalidQuery';
    if (numbers) setNumbers(company, line, numbers);
    if (phone) addPhone(company, line, phone);
    return '';
  };
  return RouteActionResponse.of({ routeIds: new Map(routeIds.map((id) => [id ?? 0, outcome(id)])) });
}

function setNumbers(company: EntityStore, line: PersonRoute, wanted: RouteActionUpdatePersonNumbers): void {
  // Works on a copy, so that the stored person stays as it is until the put.
  const person = company.get('Contact', line.personId)?.deepCopy() as Person | undefined;
  if (!person) return;
  // Spreading a missing address gives an empty one, so a person without any address can get
  // numbers too.
  const address = Address.of({ ...person.personAddress });
  // Values other than 'Set' and 'Clear' leave the number alone. With phone1 'Clear' and phone3
  // 'Set', phone1 becomes undefined, phone3 gets the first destination of the line, and phone2
  // stays.
  for (const name of ['phone1', 'phone2', 'phone3'] as const) {
    if (wanted[name] === 'Set') address[name] = line.destinations?.[0];
    if (wanted[name] === 'Clear') address[name] = undefined;
  }
  // The internal number can be taken over from the line, but there is no way to clear it as with
  // the others.
  if (wanted.internalNumber) address.internalNumber = line.internalNumber;
  company.put('Contact', Object.assign(person, { personAddress: address }));
}

/**
 * The phone gets its owner and location from the line, and the rest from the request.
 */
function addPhone(
  company: EntityStore,
  { id, locationId, personId }: PersonRoute,
  { autoconfigDeviceTemplateId: templateDeviceId, deviceType, hotdeskingId, label: name }: NewPhone,
): void {
  const phone = AutoconfigDevice.of({
    templateDeviceId,
    deviceType,
    hotdeskingId,
    name,
    locationId,
    personId,
  });
  company.put('AutoconfigDevice', phone);
  // Has to follow the put: nothing before it gives the phone an id, and the account needs one to
  // be tied to.
  addAccounts(company, [phone.id], [id]);
}

/**
 * The phone counts as unlocked from now until unlockedMsecs later; both dates are set together, so
 * unlocking again starts the time anew. An id without a phone changes nothing.
 */
function unlock(company: EntityStore, id: number, now: number): void {
  const phone = company.get('AutoconfigDevice', id)?.deepCopy();
  const dates = { uuidCreationDate: new Date(now), uuidResetDate: new Date(now + unlockedMsecs) };
  if (phone) company.put('AutoconfigDevice', Object.assign(phone, dates));
}

function keyTypes(company: EntityStore, phoneId: number): ButtonConfigurationMetaResponse {
  const phone = company.get('AutoconfigDevice', phoneId) as AutoconfigDevice | undefined;
  // A key can have a name unless the fields say otherwise, as they do for 'NONE'; they are spread
  // last and therefore win.
  const type = (buttonType: string, label: string, fields: Partial<ButtonTypeMeta>) =>
    ButtonTypeMeta.of({ buttonType, label, hasNameField: true, ...fields });
  // A speed dial key without a number gives a warning that begins with its key; other keys add
  // nothing. If there is no such phone, person and accounts stay undefined.
  return ButtonConfigurationMetaResponse.of({
    personId: phone?.personId,
    parentSipPhoneIds: phone?.sipPhonesIds,
    warnings: keysOf(company, phoneId).flatMap(({ buttonType, key, number }) =>
      buttonType === 'NUMBER' && !number ? `${key} wählt noch keine Nummer.` : [],
    ),
    buttonTypes: [
      type('NONE', 'Ohne Funktion', { hasNameField: false }),
      type('NUMBER', 'Kurzwahl', { hasNumberField: true }),
      type('ROUTE', 'Leitung', { hasRouteField: true }),
      type('TEAM', 'Im Team arbeiten', { hasTeamField: true }),
      type('LINE', 'Konto', { hasSipPhoneField: true }),
    ],
  });
}

/** The keys stay in their places; what they do moves. */
function write(company: EntityStore, target: ButtonConfiguration, source: ButtonConfiguration): void {
  // These three are put after the fields of the source, so they win over its own. Without that,
  // the record of the source would be overwritten instead of the target.
  const { id, key, autoconfigDeviceId } = target;
  company.put('ButtonConfiguration', ButtonConfiguration.of({ ...source, id, key, autoconfigDeviceId }));
}

function copyKeys(company: EntityStore, from: number, to: number): void {
  const targets = keysOf(company, to);
  for (const source of keysOf(company, from)) {
    // Keys are matched by their key, not by their position in the list. Those that the target
    // lacks are skipped, and those that the source lacks keep what they do.
    const target = targets.find(({ key }) => key === source.key);
    if (target) write(company, target, source);
  }
}

function moveKey(
  company: EntityStore,
  { action, buttonConfigurationId }: ButtonConfigurationActionRequest,
): void {
  const moved = company.get('ButtonConfiguration', buttonConfigurationId) as ButtonConfiguration | undefined;
  if (!moved) throw unknown();
  if (action === 'Delete') {
    // The record stays, with its id and place, and just loses what it does. Removing it would
    // leave a gap among the keys of the phone.
    write(company, moved, new ButtonConfiguration());
    return;
  }
  const keys = keysOf(company, moved.autoconfigDeviceId);
  // Finds the key by identity, so keysOf has to hand out the same objects as the store does.
  // Actions other than 'MoveUp' count as a move down.
  const other = keys[keys.indexOf(moved) + (action === 'MoveUp' ? -1 : 1)];
  // The first key can't go up, as index -1 holds nothing, and the last of three can't go down, as
  // index 3 is empty too.
  if (!other) return;
  // The two writes swap the content. The second one needs moved as it was before the first, which
  // works because write makes a new record instead of changing its target.
  write(company, moved, other);
  write(company, other, moved);
}
