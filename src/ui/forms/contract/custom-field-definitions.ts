import {
  CustomFieldAccessRights,
  CustomFieldDefinition,
  CustomStringFieldDefinition,
} from '#api/messages/custom-fields';
import { FieldTypes } from './field-types';
import { describeFields } from './fields';

const text = FieldTypes.StringNull();
const flag = FieldTypes.BooleanNotNull;

/** The additions themselves as something to edit, where a company defines them. */
export const customFieldDescriptionFields = describeFields(
  CustomFieldDefinition,
  {},
  {
    accessRights: FieldTypes.EnumNull(CustomFieldAccessRights, 'CustomFieldAccessRights.'),
    columnIndex: FieldTypes.IntNotNull(),
    description: text,
    displayName: text,
    grouping: text,
    name: text,
    orderInt: FieldTypes.IntNotNull(),
    type: text,
    required: flag,
    showInList: flag,
  },
);

export const customStringFieldDescriptionFields = describeFields(
  CustomStringFieldDefinition,
  {},
  {
    options: text,
    optionsDisplayValues: FieldTypes.List(text),
    optionsList: FieldTypes.List(text),
    regex: text,
    ftl: flag,
    html: flag,
    link: flag,
    multiline: flag,
    password: flag,
    telNumber: flag,
  },
  { base: customFieldDescriptionFields },
);
