import { ButtonConfigurationClientService } from '#api/clients/entities';
import {
  AutoconfigDevice,
  ButtonConfiguration,
  ButtonConfigurationRequest,
} from '#api/messages/autoconfig-devices';
import { SipPhone } from '#api/messages/devices';
import { Group, Team } from '#api/messages/organisation';
import { Route } from '#api/messages/routes';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, key, unique } from '#ui/forms/contract/fields';
import { keyActions } from './key-actions';
import { KeyProblemsComponent } from './key-problems.component';
import { KeyTargetComponent } from './key-target.component';

const { LookupNull, StringNotNull, StringNull } = FieldTypes;
const words = { emptyAllowed: false };

const keyFields = describeFields(
  ButtonConfiguration,
  { ApiList: 'ApiList' },
  {
    id: key,
    autoconfigDeviceId: unique(FieldTypes.LookupNotNull(AutoconfigDevice), 'ApiList'),
    key: unique(StringNotNull(100), 'ApiList'),
    buttonType: StringNull(100, words),
    name: StringNotNull(100),
    sipPhoneId: LookupNull(SipPhone),
    routeId: LookupNull(Route),
    teamId: LookupNull(Team),
    groupId: LookupNull(Group),
    number: StringNull(100, words),
  },
  { orderFields: ['id', 'key', 'name', 'number'] },
);

/** What the keys of one phone do. */
export const phoneKeyScreen = entityScreen({
  entityName: 'ButtonConfiguration',
  editInPlace: true,
  iconCssClass: 'icon-keypad',
  service: ButtonConfigurationClientService,
  fields: keyFields,
  columns: [
    'key',
    { field: 'buttonType', onlyInTable: true, hideIfEmpty: true },
    'name',
    // It never has more than one of them.
    ...(['sipPhoneId', 'routeId', 'number', 'teamId', 'groupId'] as const).map((field) => ({
      field,
      hideIfEmpty: true,
      selfExplaining: true,
    })),
  ],
  aboveList: KeyProblemsComponent,
  filter: {} as { readonly autoconfigDeviceId?: number },
  request: (filter) => ButtonConfigurationRequest.of(filter),
  createNames: [],
  rowActions: keyActions,
  titleOf: ({ key: name }) => name,
  form: [{ fields: [KeyTargetComponent] }],
});
