import {
  AutoconfigDevice,
  AutoconfigDeviceButton,
  AutoconfigDeviceCustomColumn,
  ButtonConfiguration,
  type ProvisioningStateFilter,
} from '#api/messages/autoconfig-devices';
import { SipPhone } from '#api/messages/devices';
import type { Content, EntityId } from '#api/messages/envelope';
import { type Route, VoipRouteRing } from '#api/messages/routes';
import { matchesFields } from '../entities/filter';
import type { Entity, EntityStore } from '../entities/store';
import { wordsIn } from '../entities/words';
import { locationId, phoneId, supportLineId } from './ids';
import { people } from './people';

export const phoneModels = ['Modell 31', 'Modell 33'];
/** For so long a phone may fetch its settings once somebody has allowed it. */
export const unlockedMsecs = 86_400_000;
type Ids = readonly (EntityId | undefined)[] | undefined;

/** Phones on desks, with four keys each. */
export function addDeskPhones(store: EntityStore, date: Date): void {
  for (const [i, person] of people.slice(0, 6).entries()) {
    const id = 1001 + i;
    store.put(
      'AutoconfigDevice',
      AutoconfigDevice.of({
        id,
        personId: person.id,
        locationId,
        name: `Schreibtisch ${person.first}`,
        deviceType: phoneModels[i % phoneModels.length],
        macaddress: i === 5 ? undefined : `0c383e00${String(1000 + i * 37)}`,
        sipPhonesIds: [phoneId(person)],
        registered: i < 4,
        uuidCreationDate: i === 4 ? undefined : date,
        uuidResetDate: i === 1 ? new Date(date.getTime() + unlockedMsecs) : undefined,
        fetchDate: date,
        installedFirmwareVersion: i === 3 ? '2.8.1' : '2.9.4',
        firmwareOutdated: i === 3,
      }),
    );
    addKeys(store, id, { name: 'Störungsannahme', buttonType: 'ROUTE', routeId: supportLineId });
  }
}

/** Every phone has four of them; `first` is what the first one does. */
export function addKeys(store: EntityStore, autoconfigDeviceId: number, first = {}): void {
  for (const key of ['P1', 'P2', 'P3', 'P4']) {
    const action = key === 'P1' ? first : {};
    store.put('ButtonConfiguration', ButtonConfiguration.of({ ...action, autoconfigDeviceId, key }));
  }
}

export const keysOf = (store: EntityStore, phoneId: EntityId | undefined) =>
  (store.all('ButtonConfiguration') as ButtonConfiguration[]).filter(
    ({ autoconfigDeviceId }) => autoconfigDeviceId === phoneId,
  );

/** What the server offers to do with such a phone. */
export function phoneButtons(language?: string): AutoconfigDeviceButton[] {
  const say = wordsIn(language);
  return [
    AutoconfigDeviceButton.of({
      buttonType: 'Unlock',
      label: say('Einrichtung erlauben', 'Allow it to be set up'),
    }),
    AutoconfigDeviceButton.of({
      buttonType: 'TriggerSettingsUpdate',
      label: say('Einstellungen neu laden', 'Load settings again'),
    }),
    AutoconfigDeviceButton.of({
      buttonType: 'TriggerSettingsUpdateWithReboot',
      label: say('Neu starten', 'Restart'),
      confirmation: say('Ein laufendes Gespräch bricht dabei ab.', 'This ends a call in progress.'),
    }),
  ];
}

/** Addresses are compared, however somebody wrote them. */
export function completePhone(phone: AutoconfigDevice): void {
  phone.macaddress = phone.macaddress?.replace(/[^\da-f]/gi, '').toLowerCase();
}

/** A phone that was never given an address for its settings can't fetch any; it may, once it has been unlocked. */
function stateOf({ macaddress, uuidCreationDate, uuidResetDate }: AutoconfigDevice): ProvisioningStateFilter {
  if (!macaddress) return 'NoMAC';
  if (!uuidCreationDate) return 'Disabled';
  return uuidResetDate ? 'Executable' : 'Locked';
}

export function matchesPhone(entity: Entity, request: Content): boolean {
  const phone = entity as AutoconfigDevice;
  const { firmwareOutdated, firmwareUpdatePending } = phone;
  const firmwareState = [firmwareOutdated && 'Outdated', firmwareUpdatePending && 'UpdatePending'];
  return matchesFields({ ...phone, firmwareState, provisioningState: stateOf(phone) }, request);
}

/** Accounts on the phones that ring for the lines, as the form of either asks for them. */
export function addAccounts(store: EntityStore, phoneIds: Ids, lineIds: Ids): void {
  for (const phoneId of phoneIds ?? []) {
    for (const lineId of lineIds ?? []) {
      const phone = store.get('AutoconfigDevice', phoneId)?.deepCopy() as AutoconfigDevice | undefined;
      const line = store.get('Route', lineId)?.deepCopy() as Route | undefined;
      if (!phone || !line) continue;
      const { personId, locationId } = phone;
      const name = [phone.name ?? phone.deviceType, line.name].filter(Boolean).join(', ');
      const account = SipPhone.of({
        personId,
        locationId,
        name,
        account: `${line.internalNumber}-${phoneId}`,
      });
      store.put('Device', account);
      phone.sipPhonesIds = [...(phone.sipPhonesIds ?? []), account.id];
      line.devicesIds = [...(line.devicesIds ?? []), account.id];
      const [first = new VoipRouteRing(), ...others] = line.voipRouteRings ?? [];
      const ring = VoipRouteRing.of({ ...first, devicesIds: [...(first.devicesIds ?? []), account.id] });
      line.voipRouteRings = [ring, ...others];
      store.put('AutoconfigDevice', phone);
      store.put('Route', line);
    }
  }
}

export const provisioningOf = (phone: AutoconfigDevice) => ({
  customColumns: [AutoconfigDeviceCustomColumn.of({ label: 'Inventar', value: `T-${phone.id}` })],
  provisioningState: stateOf(phone),
  uuidResetDateUntil: phone.uuidResetDate,
  macAddressBeautified: phone.macaddress?.match(/../g)?.join(':').toUpperCase(),
});
