import {
  AutoconfigDevice,
  AutoconfigDeviceButton,
  AutoconfigDeviceCustomColumn,
  ButtonConfiguration,
} from '#api/messages/autoconfig-devices';
import type { EntityStore } from '../entities/store';
import { locationId, phoneId } from './ids';
import { people } from './people';

export const phoneModels = ['Modell 31', 'Modell 33'];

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
        fetchDate: date,
        installedFirmwareVersion: i === 3 ? '2.8.1' : '2.9.4',
        firmwareOutdated: i === 3,
      }),
    );
    for (const key of ['P1', 'P2', 'P3', 'P4']) {
      const isFirst = key === 'P1';
      store.put(
        'ButtonConfiguration',
        ButtonConfiguration.of({
          autoconfigDeviceId: id,
          key,
          name: isFirst ? 'Störungsannahme' : undefined,
          buttonType: isFirst ? 'ROUTE' : undefined,
          routeId: isFirst ? 82 : 0,
        }),
      );
    }
  }
}

/** What the server offers to do with such a phone. */
export const phoneButtons = [
  AutoconfigDeviceButton.of({ buttonType: 'Unlock', label: 'Einrichtung erlauben' }),
  AutoconfigDeviceButton.of({ buttonType: 'TriggerSettingsUpdate', label: 'Einstellungen neu laden' }),
  AutoconfigDeviceButton.of({
    buttonType: 'TriggerSettingsUpdateWithReboot',
    label: 'Neu starten',
    confirmation: 'Ein laufendes Gespräch bricht dabei ab.',
  }),
];

export const provisioningOf = ({ id, macaddress }: AutoconfigDevice) => ({
  customColumns: [AutoconfigDeviceCustomColumn.of({ label: 'Inventar', value: `T-${id}` })],
  provisioningState: macaddress ? 'Locked' : 'NoMAC',
  macAddressBeautified: macaddress?.match(/../g)?.join(':').toUpperCase(),
});
