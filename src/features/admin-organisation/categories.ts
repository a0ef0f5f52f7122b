import { CategoryClientService } from '#api/clients/entities';
import { Tenant } from '#api/messages/contacts';
import { CategoryFieldList } from '#api/messages/field-lists';
import { Category, CategoryRequest } from '#api/messages/master-data';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { nameValidators, translatedName } from './translated-name';

const forAll = ['ApiDetails', 'ApiDetailsAll', 'ApiList', 'ApiListAll'] as const;

const categoryFields = describeFields(
  Category,
  CategoryFieldList,
  {
    id: key,
    tenantId: field(FieldTypes.LookupNotNull(Tenant), 'ApiDetailsAll', 'ApiListAll', 'ApiWriteAll'),
    name: field(FieldTypes.I18N, ...forAll),
    description: field(FieldTypes.I18N, ...forAll),
    showInFilter: field(FieldTypes.BooleanNotNull, ...forAll),
    hidden: field(FieldTypes.BooleanNotNull, ...forAll),
  },
  { orderFields: ['description', 'hidden', 'id', 'name', 'showInFilter', 'tenant.name'] },
);

/** Labels that a tenant gives to its customers. */
export const categoryScreen = entityScreen({
  entityName: 'Category',
  iconCssClass: 'icon-category',
  service: CategoryClientService,
  fields: categoryFields,
  columns: ['name', 'description', 'tenantId', 'showInFilter', 'hidden'],
  filter: { showHidden: true },
  filterFields: [
    { name: 'showHidden', type: FieldTypes.BooleanNotNull, labelKey: 'category.filter.showHidden' },
  ],
  request: ({ showHidden }) => CategoryRequest.of({ showHidden }),
  form: [{ fields: ['tenantId', translatedName, 'description', 'showInFilter', 'hidden'] }],
  customValidatorByFieldName: nameValidators,
});
