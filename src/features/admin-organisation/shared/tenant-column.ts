import { Tenant } from '#api/messages/contacts';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields } from '#ui/forms/contract/fields';

/** Whatever belongs to a company comes with the tenant of that company, which only few users may see. */
export const tenantOfRow = FieldTypes.InlineNull(
  describeFields(Tenant, {}, { name: FieldTypes.StringNotNull() }),
);

export const tenantColumn = <Order extends string>(orderField: Order) =>
  ({
    field: 'tenant.name',
    labelKey: 'field.tenantId',
    orderField,
    onlyInTable: true,
    hideIfEmpty: true,
    right: 'ReadAllCompanys',
  }) as const;
