import type { AutoconfigDevice } from '#api/messages/autoconfig-devices';
import { Company, type Tenant } from '#api/messages/contacts';
import {
  CustomBoolFieldDefinition,
  CustomDateFieldDefinition,
  CustomFieldDefinitions,
  CustomStringFieldDefinition,
} from '#api/messages/custom-fields';
import type { Entity, EntityStore } from '../entities/store';
import { tenantId } from './ids';

const accessRights = 'ReadWrite';

/** What the company wants to know of its contacts, until an administrator changes it. */
export const tenantAdditions: Partial<Tenant> = {
  personCustomStringFields: [
    CustomStringFieldDefinition.of({
      accessRights,
      name: 'costCentre',
      displayName: 'Kostenstelle',
      description: 'Steht auf der Abrechnung der Gespräche.',
    }),
    CustomStringFieldDefinition.of({
      accessRights,
      name: 'keyCard',
      displayName: 'Zutritt',
      orderInt: 1,
      options: 'Büro, Büro und Lager',
    }),
  ],
  personCustomBoolFields: [
    CustomBoolFieldDefinition.of({ accessRights, name: 'firstAid', displayName: 'Ersthelfer' }),
  ],
  companyCustomStringFields: [
    CustomStringFieldDefinition.of({ accessRights, name: 'industry', displayName: 'Branche' }),
  ],
  companyCustomDateFields: [
    CustomDateFieldDefinition.of({
      accessRights,
      name: 'contractUntil',
      displayName: 'Rahmenvertrag bis',
      grouping: 'Vertrag',
    }),
  ],
};

/** An administrator writes the choices into one line. */
const withChoices = (definition: CustomStringFieldDefinition) =>
  CustomStringFieldDefinition.of({ ...definition, optionsList: definition.options?.split(/\s*,\s*/) });

export function additionsToContact(contact: Entity, store: EntityStore) {
  const tenant = store.get('Tenant', tenantId) as Tenant | undefined;
  if (!tenant) return undefined;
  const isCompany = contact instanceof Company;
  const texts = isCompany ? tenant.companyCustomStringFields : tenant.personCustomStringFields;
  const additions = CustomFieldDefinitions.of({
    customStringFields: texts?.map(withChoices),
    customDateFields: isCompany ? tenant.companyCustomDateFields : tenant.personCustomDateFields,
    customBoolFields: isCompany ? tenant.companyCustomBoolFields : tenant.personCustomBoolFields,
  });
  return [contact.getClassName(), additions] as const;
}

/** Some settings are there for one model only; the others stay when a phone is exchanged. */
export function additionsToPhone(phone: Entity) {
  const { deviceType = '' } = phone as AutoconfigDevice;
  const additions = CustomFieldDefinitions.of({
    customStringFields: [
      CustomStringFieldDefinition.of({
        accessRights,
        name: 'phoneWebInterfacePassword',
        displayName: 'Passwort der Weboberfläche',
        password: true,
      }),
      CustomStringFieldDefinition.of({
        accessRights,
        name: 'ringtone',
        displayName: 'Klingelton',
        orderInt: 1,
        optionsList: ['1', '2', '3'],
        optionsDisplayValues: ['Glocke', 'Zweiklang', 'Kuckuck'],
      }),
    ],
    customBoolFields: deviceType.endsWith('33')
      ? [CustomBoolFieldDefinition.of({ accessRights, name: 'keyLight', displayName: 'Beleuchtete Tasten' })]
      : undefined,
  });
  return [deviceType, additions] as const;
}
