import type { Observable } from 'rxjs';
import { UserClientService } from '#api/clients/entities';
import {
  UserAuthenticatedDeviceDetailsClientService,
  UserAuthenticatedDeviceRowClientService,
} from '#api/clients/user-security';
import type { DaoQueryRequest, DaoQueryResponse } from '#api/messages/data-access';
import {
  ResetAuthenticatedDevicesRequest,
  UserAuthenticatedDevice,
  UserAuthenticatedDeviceDetails,
  UserAuthenticatedDeviceRequest,
  UserAuthenticatedDeviceRow,
} from '#api/messages/user-security';
import { User } from '#api/messages/users';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, usualLists } from '#ui/forms/contract/fields';
import { DeviceCellComponent } from './device-cell.component';

const { BooleanNotNull: flag, BooleanNull, DateTimeNull: time, StringNull } = FieldTypes;
const text = StringNull();

export interface KnownDeviceFilter {
  readonly userId?: number;
  readonly online?: boolean;
  readonly pushRegistration?: boolean;
}

const deviceFields = describeFields(UserAuthenticatedDevice, usualLists, {
  id: key,
  userId: FieldTypes.LookupNotNull(User),
  mfaChecked: flag,
  rememberMe: flag,
  sequenceNumber: field(FieldTypes.IntNotNull(), 'ApiDetails'),
  sequenceLastUpdateAt: field(time, 'ApiDetails'),
  createdIp: field(text, 'ApiDetails'),
  createdAt: time,
  createdUserAgent: field(text, 'ApiDetails'),
  creationCause: field(text, 'ApiDetails'),
  lastLoginIp: text,
  lastLoginAt: time,
  lastOnlineAt: time,
  lastLoginUserAgent: field(text, 'ApiDetails'),
  lastLoginClientInfo: text,
  lastLoginDeviceType: text,
  lastLoginExecutedOn: field(text, 'ApiDetails'),
  lastLoginClientVersion: field(text, 'ApiDetails'),
});
const inline = { userAuthenticatedDevice: FieldTypes.InlineNotNull(deviceFields) };

/** The server finds the details by the number of the device, not by that of its record. */
class DeviceDetailsClientService extends UserAuthenticatedDeviceDetailsClientService {
  override observeQuery(query: DaoQueryRequest): Observable<DaoQueryResponse> {
    const ofDevices = query.deepCopy();
    ofDevices.ids = undefined;
    ofDevices.request = UserAuthenticatedDeviceRequest.of({ deviceIds: query.ids?.map(Number) });
    return super.observeQuery(ofDevices);
  }
}

const yesNo = (yes: string, no: string) => [
  { value: true, labelKey: yes },
  { value: false, labelKey: no },
];

/** Where users have logged in; a lost device is locked out here. */
export const knownDeviceScreen = entityScreen({
  entityName: 'UserAuthenticatedDevice',
  iconCssClass: 'icon-device',
  service: UserAuthenticatedDeviceRowClientService,
  fields: describeFields(UserAuthenticatedDeviceRow, usualLists, inline, {
    orderFields: ['createdAt', 'lastLoginAt', 'lastOnlineAt', '-user.person.sortName,createdAt'],
  }),
  details: {
    service: DeviceDetailsClientService,
    fields: describeFields(UserAuthenticatedDeviceDetails, usualLists, inline),
  },
  idOf: (row) => (row as UserAuthenticatedDeviceRow).userAuthenticatedDevice?.deviceId,
  columns: [
    {
      field: 'userAuthenticatedDevice.lastLoginClientInfo',
      labelKey: 'userAuthenticatedDevice',
      cell: DeviceCellComponent,
      width: 200,
      orderField: false,
    },
    {
      field: 'userAuthenticatedDevice.userId',
      orderField: '-user.person.sortName,createdAt',
      visible: ({ userId }: KnownDeviceFilter) => !userId,
    },
    { field: 'userAuthenticatedDevice.lastOnlineAt', orderField: 'lastOnlineAt', width: 130 },
    { field: 'userAuthenticatedDevice.lastLoginIp', orderField: false, onlyInTable: true },
    { field: 'userAuthenticatedDevice.lastLoginAt', orderField: 'lastLoginAt', onlyInTable: true },
    { field: 'userAuthenticatedDevice.mfaChecked', orderField: false, onlyInTable: true },
    { field: 'userAuthenticatedDevice.rememberMe', orderField: false, onlyInTable: true },
    { field: 'userAuthenticatedDevice.createdAt', orderField: 'createdAt', onlyInTable: true },
  ],
  filter: {} as KnownDeviceFilter,
  filterFields: [
    {
      name: 'online',
      type: BooleanNull,
      labelKey: 'userAuthenticatedDevice.online',
      options: yesNo('generic.online', 'generic.offline'),
    },
    {
      name: 'pushRegistration',
      type: BooleanNull,
      labelKey: 'userAuthenticatedDevice.pushRegistration',
      options: yesNo(
        'app.userAuthenticatedDevice.pushRegTypes.with',
        'app.userAuthenticatedDevice.pushRegTypes.without',
      ),
    },
  ],
  filtersInForms: true,
  request: (filter) => UserAuthenticatedDeviceRequest.of(filter),
  form: [
    {
      titleKey: 'userAuthenticatedDevice.lastLogin',
      fields: [
        ...(['lastLoginAt', 'lastLoginIp', 'lastOnlineAt', 'lastLoginClientInfo'] as const),
        ...(['lastLoginClientVersion', 'lastLoginDeviceType', 'lastLoginExecutedOn'] as const),
        'lastLoginUserAgent' as const,
      ].map((name) => `userAuthenticatedDevice.${name}` as const),
    },
    {
      titleKey: 'userAuthenticatedDevice.firstLogin',
      fields: [
        ...(['userId', 'createdAt', 'createdIp', 'createdUserAgent', 'creationCause'] as const),
        ...(['mfaChecked', 'rememberMe', 'sequenceNumber', 'sequenceLastUpdateAt'] as const),
      ].map((name) => `userAuthenticatedDevice.${name}` as const),
    },
  ],
  actions: [
    {
      labelKey: 'user.device.logOut',
      iconCssClass: 'icon-logout',
      confirmKey: 'user.device.logOut.confirm',
      visible: (form) => !form.objects().some(({ currentDevice }) => currentDevice),
      async run(api, ids) {
        const request = ResetAuthenticatedDevicesRequest.of({ ids: ids.map(Number) });
        const { errorsByDeviceId } = await new UserClientService(api).resetAuthenticatedDevices(request);
        return [...(errorsByDeviceId ?? [])].map(([id, messageKey]) => ({
          id,
          messageKey: messageKey ?? '',
        }));
      },
    },
  ],
  titleOf: ({ userAuthenticatedDevice: device }) => device?.lastLoginClientInfo,
});
