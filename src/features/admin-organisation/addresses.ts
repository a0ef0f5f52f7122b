import { Address, PreferredEmailEnum } from '#api/messages/contacts';
import type { AnyEntity, FormField, FormGroup } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, type PathsOf } from '#ui/forms/contract/fields';

const text = FieldTypes.StringNull();
export const phone = FieldTypes.StringNull(0, { contentType: 'Tel' });
export const email = FieldTypes.StringNull(0, { contentType: 'Email' });

/** Comes along with whatever it belongs to, so it has no lists of its own. */
export const addressFields = describeFields(
  Address,
  {},
  {
    additional: text,
    streetAndNumber: text,
    postalCode: text,
    location: text,
    country: text,
    postalCodeOfficeBox: text,
    officeBox: text,
    internalNumber: phone,
    phone1: phone,
    phone2: phone,
    denotationPhone2: text,
    phone3: phone,
    denotationPhone3: text,
    phonePrivate: phone,
    mobile1: phone,
    mobile2: phone,
    denotationMobile2: text,
    mobilePrivate: phone,
    fax: FieldTypes.StringNull(0, { contentType: 'Fax' }),
    chatId: FieldTypes.StringNull(0, { contentType: 'Jid' }),
    email,
    email1: email,
    email2: email,
    email3: email,
    preferredEmail: FieldTypes.EnumNotNull(PreferredEmailEnum),
    website: FieldTypes.StringNull(0, { contentType: 'Url' }),
  },
);

type AddressField = PathsOf<typeof addressFields>;
type AddressPath<Place extends string> = `${Place}.${AddressField}`;

const postal = ['streetAndNumber', 'additional', 'postalCode', 'location', 'country'] as const;
const officeBox = ['officeBox', 'postalCodeOfficeBox'] as const;

export const postalFields = <Place extends string>(place: Place): AddressPath<Place>[] =>
  [...postal, ...officeBox].map((name) => `${place}.${name}` as const);

/** The numbers and addresses; what a second number is for stands below it. */
export function contactGroup<Place extends string>(
  place: Place,
  names: readonly AddressField[],
): FormGroup<AnyEntity, AddressPath<Place>> {
  const denotations: Partial<Record<AddressField, AddressField>> = {
    phone2: 'denotationPhone2',
    phone3: 'denotationPhone3',
    mobile2: 'denotationMobile2',
  };
  const fields = names.flatMap((name): (AddressPath<Place> | FormField<AnyEntity, AddressPath<Place>>)[] => {
    const denotation = denotations[name];
    const number = `${place}.${name}` as const;
    if (!denotation) return [number];
    return [number, { field: `${place}.${denotation}`, visible: (form) => !!form.value(number) }];
  });
  return { titleKey: 'contact.reachable', fields };
}
