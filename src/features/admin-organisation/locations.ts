import { LocationClientService } from '#api/clients/entities';
import { Address, Company } from '#api/messages/contacts';
import { Location, LocationRequest } from '#api/messages/organisation';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, key, unique, usualLists } from '#ui/forms/contract/fields';
import { addressFields, contactGroup, postalFields } from './addresses';
import { MapLinkComponent } from './map-link.component';

const locationFields = describeFields(
  Location,
  usualLists,
  {
    id: key,
    companyId: FieldTypes.LookupNotNull(Company),
    name: FieldTypes.StringNotNull(300),
    closed: FieldTypes.BooleanNotNull,
    locationAddress: unique(FieldTypes.InlineNotNull(addressFields), 'ApiDetails', 'ApiList'),
  },
  {
    orderFields: [
      ...['closed', 'company.companyNumber', 'company.name', 'company.name,company.companyNumber,name', 'id'],
      ...['name', 'name,id', 'locationAddress.country', 'locationAddress.location'],
      ...[
        'locationAddress.email',
        'locationAddress.phone1',
        'locationAddress.postalCode',
        'locationAddress.streetAndNumber',
      ],
    ],
  },
);

export interface LocationFilter {
  readonly companyId?: number;
  readonly hideClosed?: boolean;
}

/** Where the companies are at home. */
export const locationScreen = entityScreen({
  entityName: 'Location',
  iconCssClass: 'icon-location',
  service: LocationClientService,
  fields: locationFields,
  columns: [
    'name',
    { field: 'companyId', orderField: 'company.name,company.companyNumber,name' },
    { field: 'locationAddress.streetAndNumber', selfExplaining: true },
    { field: 'locationAddress.postalCode', selfExplaining: true },
    { field: 'locationAddress.location', selfExplaining: true },
    { field: 'locationAddress.phone1', hideIfEmpty: true },
    { field: 'locationAddress.email', onlyInTable: true, hideIfEmpty: true },
    { field: 'closed', hideIfEmpty: true },
  ],
  filter: { hideClosed: false } as LocationFilter,
  filterFields: [
    { name: 'companyId', type: FieldTypes.LookupNull(Company) },
    { name: 'hideClosed', type: FieldTypes.BooleanNotNull, labelKey: 'location.filter.hideClosed' },
  ],
  request: (filter) => LocationRequest.of(filter),
  form: [
    { fields: ['companyId', 'name', 'closed'] },
    { titleKey: 'contact.address', fields: [...postalFields('locationAddress'), MapLinkComponent] },
    contactGroup('locationAddress', [
      'phone1',
      'phone2',
      'phone3',
      'mobile1',
      'mobile2',
      'fax',
      'email',
      'website',
    ]),
  ],
  newInstance: (_, { companyId = 0 }) => Location.of({ companyId, locationAddress: new Address() }),
});
